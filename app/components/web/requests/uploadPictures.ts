import { toast } from '#/core/helpers/toast';
import { store } from '#/core/store/store';
import { I18n, withUnit } from '#/core/text/I18n';
import type { PickedImage } from '#/platform/imagePicker';
import { isCloudAddress } from '#/services/cloud/cloudAddress';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { pickPictures, tellPictureFault } from '../../media/pickPictures';
import { uploadPicture } from '../../media/uploadPicture';
import { type Fields, type PageHost, textOf } from './PageHost';
import { pageService } from './pageServices';

const MAX_PICTURES = 1;
const MAX_BYTES = 5 * 1024 * 1024;

const tip = (text: string) => toast.showCenterTips(text, 2000);

/** Returns where a picture goes if the page names no address: the cloud takes it as proof of the user's identity. */
const realNameService = () => {
  const { userFlag = '', key = '' } = store.getState().app.nimboAuth ?? {};
  const login = `userFlag=${encodeURIComponent(userFlag)}&accessKey=${encodeURIComponent(key)}`;
  return `${getNimbo4Url()}/service/api/realname/auth/uploadImage?${login}`;
};

/**
 * Stores a picture in the cloud, where the user's posters can use it. It replaces the one with the same tag and type,
 * if there is one; if the cloud can't tell, adds a further one. Returns the cloud's reply.
 */
const saveMaterial = async (fields: Fields, { uri }: PickedImage) => {
  const find = pageService('getScanSource');
  const add = pageService('uploadQrImg');
  const replace = pageService('updateSource');
  if (!find || !add || !replace) return { success: false, msg: I18n.t('components.notOfferedHere') };
  const info = {
    materialNote: textOf(fields.materialNote) || '资源备注说明',
    materialTag: textOf(fields.materialTag) || (store.getState().app.nimboAuth?.account ?? ''),
    materialTitle: textOf(fields.materialTitle) || '资源标题',
    materialType: textOf(fields.materialType) || 'custom',
    mediaType: 'Picture' as const,
  };
  const existing = await find(info.materialTag, info.materialType).catch(() => undefined);
  if (!existing?.success) tip(I18n.t('uploadImg.getSourceImgFail'));
  const id = existing?.success ? existing.data?.id : undefined;
  const reply = await (id ? replace(id, uri) : add(info, uri)).catch(() => undefined);
  return reply ?? { success: false, msg: I18n.t('components.networkError') };
};

const uploadMaterial = async (host: PageHost, fields: Fields, picture: PickedImage) => {
  const reply = await saveMaterial(fields, picture);
  if (!reply.success) return tip(reply.msg ?? I18n.t('components.networkError'));
  host.tell({ type: 'uploadImg', url: reply.data?.materialUrl ?? '', result: reply });
};

/** Uploads a picture that isn't for posters. */
const uploadPlain = async (host: PageHost, address: string, picture: PickedImage) => {
  let reply: { code?: number; data?: { filepath?: string } };
  try {
    const onProgress = (share: number) => host.busy(withUnit(Math.round(100 * share), '%'));
    reply = await uploadPicture(address, picture, { onProgress });
    if (reply.code) throw reply;
  } catch (error) {
    console.warn('the picture was not taken', error);
    throw new Error(I18n.t('components.networkError'));
  } finally {
    host.busy('');
  }
  host.tell({ type: 'uploadImg', url: reply.data?.filepath ?? '', result: '' });
};

/** Lets the user pick pictures, uploads them to the cloud one by one, and tells the web page about each. */
export const _onUploadMultiImgPress = async (host: PageHost, fields: Fields) => {
  try {
    const pictures = await pickPictures({
      multiple: true,
      most: MAX_PICTURES,
      sizeLimit: MAX_BYTES,
      words: {
        tooMany: I18n.t('common.uploadPictureLimit', { limits: MAX_PICTURES }),
        noPicture: I18n.t('common.uploadPictureRule1'),
        tooLarge: I18n.t('common.uploadPictureRule2'),
      },
    });
    const { uploadParams, isMaterial } = fields;
    for (const picture of pictures) {
      if (!uploadParams || typeof uploadParams !== 'object') {
        tip(I18n.t('common.pictureNoAddress'));
        continue;
      }
      const params = uploadParams as Fields;
      const address = params.url ? textOf(params.url) : realNameService();
      if (isMaterial) await uploadMaterial(host, params, picture);
      else if (isCloudAddress(address)) await uploadPlain(host, address, picture);
      else throw new Error(I18n.t('components.notOfferedHere'));
    }
  } catch (error) {
    await tellPictureFault(error as Error);
  }
};
