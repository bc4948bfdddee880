import { commonDelay } from '#/core/helpers/time';
import { eventRecords } from '#/core/telemetry/eventRecords';
import { trackEvent } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { PICK_CANCELLED, PICK_INVALID, type PickedImage, pickImages } from '#/platform/imagePicker';
import { tell } from '../overlay/tell';

type Rules = {
  multiple?: boolean;
  /** For each picture, in bytes. */
  sizeLimit: number;
  most?: number;
  /** Of photographs, up to 1. */
  quality?: number;
  /** What the user is told. */
  words: { tooMany?: string; noPicture: string; tooLarge: string };
};

/**
 * Lets the user pick pictures. Returns an empty list if he cancels. Throws if there are too many, or if one is no
 * picture or too large.
 */
export const pickPictures = async ({
  multiple,
  sizeLimit,
  most,
  words,
  quality = 0.5,
}: Rules): Promise<PickedImage[]> => {
  let pictures: PickedImage[];
  try {
    pictures = await pickImages({ multiple, quality, exif: true });
  } catch (error) {
    if ((error as Error).message === PICK_CANCELLED) return [];
    throw error;
  }
  if (most && pictures.length > most) throw new Error(words.tooMany);
  for (const { mime, size } of pictures) {
    if (mime && !/image/i.test(mime)) throw new Error(words.noPicture);
    if (size > sizeLimit) throw new Error(words.tooLarge);
  }
  return pictures;
};

/** Tells the user why his picture can't be used, after the phone's own picker has closed. */
export const tellPictureFault = async ({ message }: Error): Promise<void> => {
  await commonDelay(250);
  trackEvent(eventRecords.evUploadImageError, message);
  tell('common.notice', message === PICK_INVALID ? I18n.t('common.uploadPictureRule3') : message);
};
