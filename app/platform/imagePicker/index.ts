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
  // An iPhone's own kind of picture opens on few other devices.
  preferredAssetRepresentationMode: Picker.UIImagePickerPreferredAssetRepresentationMode.Compatible,
  allowsMultipleSelection: multiple && !crop,
  allowsEditing: crop !== undefined,
  aspect: crop && [crop.width, crop.height],
  quality,
  exif,
});

const told = (asset: Picker.ImagePickerAsset): PickedImage => {
  if (asset.type && asset.type !== 'image') throw new Error(PICK_INVALID);
  const { uri, width, height } = asset;
  const name = uri.split('/').pop() ?? '';
  const mime = asset.mimeType ?? '';
  return { uri, name, mime, size: asset.fileSize ?? 0, width, height, exif: asset.exif ?? undefined };
};

const resultOf = ({ canceled, assets }: Picker.ImagePickerResult) => {
  if (canceled || !assets?.length) throw new Error(PICK_CANCELLED);
  return assets.map(told);
};

const imagePicker: ImagePicker = {
  pickImages: async (options = {}) => resultOf(await Picker.launchImageLibraryAsync(settingsFor(options))),
  takePicture: async (options = {}) => {
    // Android asks by itself, an iPhone refuses.
    await Picker.requestCameraPermissionsAsync();
    const [picture] = resultOf(await Picker.launchCameraAsync(settingsFor({ ...options, multiple: false })));
    if (!picture) throw new Error(PICK_CANCELLED);
    return picture;
  },
};

export const { pickImages, takePicture } = imagePicker;
