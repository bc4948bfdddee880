import { I18n } from '#/core/text/I18n';
import { getLocationPermission, platformName, requestPermission } from '#/platform/phone';
import { locationMode } from '#/services/device/phoneWifi';
import { refuse } from '../overlay/refuse';

/** Whether the phone may see the Wi-Fis around it, which the systems count as its location. Says itself why not. */
export const mayUseWifi = async (): Promise<boolean> => {
  if (platformName === 'ios') {
    const state = await getLocationPermission();
    return state === 'reject' ? refuse(I18n.t('common.iosLocationRejectNotice')) : state !== 'permitting';
  }
  const { success, msg } = await requestPermission({ type: 'location', tipTextPre: I18n.t('common.bokta') });
  if (!success) return refuse(msg);
  return (await locationMode()) !== 0 || refuse(I18n.t('projectV2.needLocationService'));
};
