import type { UploadPicture } from '#/components/media/ImageUploader';
import { uploadQrImg } from '#/features/netServices';
import { getSession } from '#/services/cloud/pageSession';
import type { MaterialInfo } from '#/services/cloud/qrMaterials';

/** Uploads a picture and returns its address. */
export const keepPicture = async ({ uri, name }: UploadPicture): Promise<string> => {
  // The cloud keeps only one picture for each tag.
  const materialTag = `${getSession().account}_${Date.now()}`;
  const info: MaterialInfo = {
    materialNote: name,
    materialTag,
    materialTitle: name,
    materialType: 'feedback',
    mediaType: 'Picture',
  };
  const { success, msg, data } = await uploadQrImg(info, uri);
  if (!success || !data?.materialUrl) throw new Error(msg || 'no picture address');
  return data.materialUrl;
};
