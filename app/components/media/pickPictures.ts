import { PICK_CANCELLED, type PickedImage, pickImages } from '#/platform/imagePicker';

const LARGE = 3 * 1024 * 1024;

type Rules = {
  multiple?: boolean;
  /** Largest picture in bytes. */
  sizeLimit: number;
  most?: number;
  /** What the user is told. */
  words: { tooMany?: string; noPicture: string; tooLarge: string };
};

/** Pictures from the phone, all of them within the rules; an empty list when the user changed his mind. */
export const pickPictures = async ({ multiple, sizeLimit, most, words }: Rules): Promise<PickedImage[]> => {
  let pictures: PickedImage[];
  try {
    // Newer phones' photographs have 2 to 4 MB with half the quality.
    pictures = await pickImages({ multiple, quality: sizeLimit < LARGE ? 0.25 : 0.5, exif: true });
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
