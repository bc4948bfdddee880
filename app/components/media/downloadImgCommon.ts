import { tell } from '#/components/overlay/tell';
import { alertMsg } from '#/core/helpers/alertMsg';
import { formatDateTime } from '#/core/helpers/format';
import { commonDelay } from '#/core/helpers/time';
import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { saveToAlbum } from '#/platform/album';
import { files } from '#/platform/files';
import { platformName, requestPermission } from '#/platform/phone';
import { getNimbo4Url } from '#/services/cloud/hosts';

const WEEKLY_PICTURE = '/admin/resources/skin/default/images/app2/home/weekly_big.png';

/** The cloud draws the topology picture only for browsers. */
const BROWSER_ACCEPT =
  'text/html,application/xhtml+xml,application/xml;q=0.9,image/webp,image/apng,*/*;q=0.8,application/signed-exchange;v=b3;q=0.9';

/** Asks for the right to save pictures to the album. If it is refused, tells the user and returns false. */
export const maySave = async () => {
  const { success } = await requestPermission({ type: 'savePictures', tipTextPre: I18n.t('home2.bigPngPermit') });
  if (success) return true;
  await commonDelay(500);
  toast.showCenterTips(I18n.t('home2.albumPermit'));
  await commonDelay(500);
  alertMsg(I18n.t('home2.albumPermit'));
  return false;
};

/** Returns a path in the application's own folder, with the time in its name. */
export const pictureFile = (name: string) =>
  `${files.documentFolder}${name}${formatDateTime(new Date(), 'yyyyMMdd_hhmmss')}.png`;

/**
 * Downloads a picture, by default the cloud's weekly one, and saves it in the phone's photo album. First asks the user
 * for the right to do so. Returns whether that worked. Tells the user about failures, and never throws.
 */
export const downloadImgCommon = async (
  url = getNimbo4Url() + WEEKLY_PICTURE,
  path = pictureFile('bssjt'),
  onProgress?: (received: number, total: number) => void,
): Promise<boolean> => {
  const isTopologyPicture = url.includes('topoimage/download');
  try {
    if (!(await maySave())) return false;
    await files.download({
      url,
      path,
      headers: isTopologyPicture ? { Accept: BROWSER_ACCEPT } : undefined,
      readTimeout: platformName === 'ios' ? 60000 : undefined,
      onProgress,
      progressStep: 10,
    }).done;
  } catch (error) {
    console.warn('the picture did not come', error);
    alertMsg(I18n.t('home2.poorNet'));
    return false;
  }
  try {
    await saveToAlbum(path);
    return true;
  } catch (error) {
    console.warn('the album refused the picture', error);
    tell('common.notice', I18n.t('home2.pngSolveFail'));
    return false;
  }
};
