/*
 * Lets the user choose pictures through the browser's file dialog and turns each file into a
 * picked image with its size and an object URL. Decoding comes first, because it supplies the
 * dimensions and exposes files that are no pictures. One unreadable file rejects the whole pick.
 */
import { type ImagePicker, PICK_CANCELLED, PICK_INVALID, type PickedImage, type PickOptions } from './types';

export * from './types';

const chooseFiles = (multiple: boolean) =>
  new Promise<File[]>((resolve, reject) => {
    const input = Object.assign(document.createElement('input'), { type: 'file', accept: 'image/*', multiple });
    input.oncancel = () => reject(new Error(PICK_CANCELLED));
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.click();
  });

/**
 * Returns the picture that the user has chosen, cut to the size in `crop` and compressed to `quality`, if these are
 * given.
 */
const fitPicture = async (file: File, { quality = 1, crop }: PickOptions): Promise<PickedImage> => {
  const bitmap = await createImageBitmap(file).catch(() => {
    throw new Error(PICK_INVALID);
  });
  const { width, height } = crop ?? bitmap;
  let result: Blob = file;
  // Without a crop and at full quality, the chosen file itself is passed on, with its bytes and
  // type unchanged.
  if (crop || quality < 1) {
    const canvas = new OffscreenCanvas(width, height);
    // The larger ratio makes the picture cover the whole canvas, and what juts out is cut equally
    // at both sides. With a crop of 1000 by 1000, a picture of 4000 by 3000 gets the scale 1/3: it
    // is drawn about 1333 wide, from left -167.
    const scale = Math.max(width / bitmap.width, height / bitmap.height);
    const [drawnWidth, drawnHeight] = [bitmap.width * scale, bitmap.height * scale];
    const [left, top] = [(width - drawnWidth) / 2, (height - drawnHeight) / 2];
    canvas.getContext('2d')?.drawImage(bitmap, left, top, drawnWidth, drawnHeight);
    // PNG stays PNG, which keeps transparency but ignores `quality`.
    result = await canvas.convertToBlob({ type: file.type === 'image/png' ? 'image/png' : 'image/jpeg', quality });
  }
  return { uri: URL.createObjectURL(result), name: file.name, mime: result.type, size: result.size, width, height };
};

const imagePicker: ImagePicker = {
  pickImages: async (options = {}) => {
    const files = await chooseFiles(options.multiple === true);
    return Promise.all(files.map((file) => fitPicture(file, options)));
  },
};

export const { pickImages } = imagePicker;
