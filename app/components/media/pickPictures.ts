import { PICK_CANCELLED, type PickedImage, pickImages } from '#/platform/imagePicker';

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
