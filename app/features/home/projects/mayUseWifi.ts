import { ask } from '#/components/overlay/ask';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { getLocationPermission, platformName, requestPermission } from '#/platform/phone';
import { locationMode } from '#/services/device/phoneWifi';

const CLOSING = 500;

export const tell = (title: string, message: string) => {
  ask({ title, message, buttons: [{ text: I18n.t('common.gotit') }] });
  return false;
};

/** What follows a sheet on its way out waits for it. */
export const tellAfterSheet = async (message: string) => {
  await commonDelay(CLOSING);
  return tell(I18n.t('common.notice'), message);
};

/** Whether the phone may see the Wi-Fis around it, which the systems count as its location. Says itself why not. */
export const mayUseWifi = async (needsService = true): Promise<boolean> => {
  if (platformName === 'ios') {
    const state = await getLocationPermission();
    return state === 'reject' ? tellAfterSheet(I18n.t('common.iosLocationRejectNotice')) : state !== 'permitting';
  }
  const { success, msg } = await requestPermission({ type: 'location', tipTextPre: I18n.t('common.bokta') });
  if (!success) return tellAfterSheet(msg);
  if (!needsService || (await locationMode()) !== 0) return true;
  return tell(I18n.t('common.notice'), I18n.t('projectV2.needLocationService'));
};
