import { Urls } from '#/core/constants/Urls';
import { withTimeout } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { files } from '#/platform/files';
import { type CloudResult, failed, type ProxyRequest, type Reply } from '#/services/cloud/cloudCall';
import { getNimbo4Url } from '#/services/cloud/hosts';
import { getSession } from '#/services/cloud/pageSession';
import { nimbo4MarketGet, nimbo4MarketPost, nimboPost, request2 } from '#/services/cloud/transport';
import { isSignedOut } from '#/services/RequestError';

const urls = Urls.customizeQrCode;
const DEFAULT_TIMEOUT_MS = 30000;

type Id = number | string;

/** The poster, and the pages that guests see after connecting or failing to connect. */
export type MaterialType = 'qrCode' | 'conSuccess' | 'conFail';

/** A material that the cloud stores. It stores one of each type for each tag. */
export type MaterialInfo = {
  materialTag: string;
  materialType: string;
  mediaType: 'Picture';
  /** A poster's slogan. */
  materialTitle?: string;
  /** A poster's layout. */
  materialNote?: string;
};

/** `materialUrl` is the address of its picture, if it has one. */
export type ScanSourceMaterial = Partial<MaterialInfo> & { id: Id; materialUrl?: string };

type Result = Pick<CloudResult, 'success' | 'code' | 'msg' | 'isUnanswered'> & { data?: ScanSourceMaterial };

/** Sends a request as the signed-in user. The addresses contain the login key, so they aren't logged. */
const asUser = async (
  failure: string,
  request: (userFlag: string, key: string) => Promise<Reply<{ data: ScanSourceMaterial | null }>>,
): Promise<Result> => {
  const { userFlag, key } = getSession();
  if (!key) return { success: false, msg: I18n.t('cloudCommon.sessionNotValid') };
  try {
    const { code, msg, data } = await request(userFlag, key);
    return { success: code === 0, code, msg: msg ?? '', data: data ?? undefined };
  } catch (error) {
    console.warn('a poster’s material:', failed(error).msg);
    const result = { ...failed(error), code: -1 };
    return isSignedOut(error) ? result : { ...result, msg: I18n.t(`scanConnectWifi.${failure}`) };
  }
};

const post = (path: string, body: object, wait: number) =>
  nimbo4MarketPost(getNimbo4Url() + path, body, {}, wait, false);

const upload = async (path: string, picture: string, part: string, value: string, wait: number) => {
  const form = new FormData();
  const name = picture.split('/').pop() ?? '';
  form.append('file', await files.uploadSource(picture, name, 'multipart/form-data'));
  form.append(part, value);
  return withTimeout(request2(getNimbo4Url() + path, { method: 'POST', data: form }), wait);
};

/** Adds a material with its picture. */
export const uploadQrImg = (info: MaterialInfo, picture: string, wait = DEFAULT_TIMEOUT_MS) =>
  asUser('uploadFail', (...user) => upload(urls.customizeQr(...user), picture, 'info', JSON.stringify(info), wait));

/** Adds a material without a picture. */
export const addSourceRecord = (info: MaterialInfo, wait = DEFAULT_TIMEOUT_MS) =>
  asUser('addRecordFail', (...user) => post(urls.addSourceRecordUrl(...user), info, wait));

const readSource = (materialTag: string, materialType: string, wait: number) =>
  asUser('readRecordFail', (...user) =>
    nimbo4MarketGet(getNimbo4Url() + urls.getQrSource(...user, materialTag, materialType), {}, wait, false),
  );

/** `data` is undefined if there is no material. As the answer may also be incomplete, it is then requested again. */
export const getScanSource = async (materialTag: string, materialType: string, wait = DEFAULT_TIMEOUT_MS) => {
  const answer = await readSource(materialTag, materialType, wait);
  return answer.success && !answer.data ? readSource(materialTag, materialType, wait) : answer;
};

export const deleteCustomizeQr = (id: Id, wait = DEFAULT_TIMEOUT_MS) =>
  asUser('deleteRecordFail', (...user) => post(urls.deleteCustomizeQr(...user, id), {}, wait));

/** Puts another picture into a material. */
export const updateSource = (id: Id, picture: string, wait = DEFAULT_TIMEOUT_MS) =>
  asUser('uploadFail', (...user) => upload(urls.updateSourceConf(...user), picture, 'materialId', `${id}`, wait));

/** Changes what is written in a material; its picture stays. */
export const updateRecondConf = (info: MaterialInfo & { id: Id }, wait = DEFAULT_TIMEOUT_MS) =>
  asUser('updateRecordFail', (...user) => post(urls.updateRecondConf(...user), info, wait));

/** Takes the picture out of a material. */
export const deleteSource = (id: Id, wait = DEFAULT_TIMEOUT_MS) =>
  asUser('deletePictureFail', (...user) => post(urls.deleteSourceConf(...user, id), {}, wait));

type QrCodeResult = { success: true; baseUrl: string } | { success: false; msg: string };

/**
 * Returns a QR code as a PNG in Base64. `text` must be percent-encoded. It may contain a password, so it isn't logged.
 */
export const generateQrCode = async (text: string, width: number, height: number): Promise<QrCodeResult> => {
  try {
    const request: ProxyRequest = {
      method: 'GET',
      route: urls.generateQrCode(text, width, height),
      timeout: DEFAULT_TIMEOUT_MS,
    };
    const reply = await nimboPost<string | Reply>(Urls.nimboPath.proxy, request, {}, DEFAULT_TIMEOUT_MS, false);
    if (typeof reply === 'string' && reply) return { success: true, baseUrl: reply };
    return { success: false, msg: (typeof reply === 'object' && reply?.msg) || I18n.t('scanConnectWifi.drawFail') };
  } catch (error) {
    return { success: false, msg: failed(error).msg };
  }
};
