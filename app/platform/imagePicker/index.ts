import { getInfoAsync } from 'expo-file-system/legacy';
import * as Picker from 'expo-image-picker';
import { type ImagePicker, PICK_CANCELLED, PICK_INVALID, type PickedImage, type PickOptions } from './types';

export * from './types';

const settingsFor = ({
  multiple = false,
  quality = 1,
  exif = false,
  crop,
}: PickOptions): Picker.ImagePickerOptions => ({
  mediaTypes: ['images'],
  // Few other devices can open an iPhone's own picture format.
  preferredAssetRepresentationMode: Picker.UIImagePickerPreferredAssetRepresentationMode.Compatible,
  allowsMultipleSelection: multiple && !crop,
  allowsEditing: crop !== undefined,
  aspect: crop && [crop.width, crop.height],
  quality,
  exif,
});

const pickedImageOf = async (asset: Picker.ImagePickerAsset): Promise<PickedImage> => {
  if (asset.type && asset.type !== 'image') throw new Error(PICK_INVALID);
  const { uri, width, height } = asset;
  const name = uri.split('/').pop() ?? '';
  // Android reports the size and type from before the picture was reduced.
  const file = await getInfoAsync(uri);
  const size = file.exists ? file.size : (asset.fileSize ?? 0);
  const mime = /\.jpe?g$/i.test(name) ? 'image/jpeg' : (asset.mimeType ?? '');
  return { uri, name, mime, size, width, height, exif: asset.exif ?? undefined };
};

const resultOf = ({ canceled, assets }: Picker.ImagePickerResult) => {
  if (canceled || !assets?.length) throw new Error(PICK_CANCELLED);
  return Promise.all(assets.map(pickedImageOf));
};

/** The picture may be only in the user's cloud, or in a format that his phone can't read. */
const throwUnreadable = (error: unknown) => {
  console.log('picture not read', error);
  throw new Error(PICK_INVALID);
};

const imagePicker: ImagePicker = {
  pickImages: async (options = {}) =>
    resultOf(await Picker.launchImageLibraryAsync(settingsFor(options)).catch(throwUnreadable)),
};

export const { pickImages } = imagePicker;
