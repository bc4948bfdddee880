import type { UploadPicture } from '#/components/media/ImageUploader';
import { Urls } from '#/core/constants/Urls';
import { withTimeout } from '#/core/helpers/time';
import { files } from '#/platform/files';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { getSession } from '#/services/cloud/pageSession';
import { request2 } from '#/services/cloud/transport';

type Stored = { code?: number; msg?: string; data?: { materialUrl?: string } };

/** Keeps a picture in the cloud and gives the address under which it lies there. */
export const keepPicture = async ({ uri, name, mime }: UploadPicture): Promise<string> => {
  const { userFlag, key, account } = getSession();
  const form = new FormData();
  form.append('file', await files.uploadSource(uri, name, mime));
  const info = { materialNote: name, materialTag: account, materialTitle: name, materialType: 'feedback' };
  form.append('info', JSON.stringify({ ...info, mediaType: 'Picture' }));
  const address = getNimbo4Url() + Urls.customizeQrCode.customizeQr(userFlag, key);
  const reply = await withTimeout(request2<Stored>(address, { method: 'POST', data: form }), 30000, { stop: false });
  if (reply?.code !== 0 || !reply.data?.materialUrl) throw new Error(reply?.msg || 'no picture address');
  return reply.data.materialUrl;
};
