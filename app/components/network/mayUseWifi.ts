import { I18n } from '#/core/text/I18n';
import { getLocationPermission, platformName, requestPermission } from '#/platform/phone';
import { locationMode } from '#/services/device/phoneWifi';
import { refuse } from '../overlay/refuse';

/** Returns whether the application may read Wi-Fis, which phones count as the location. If not, tells the user why. */
export const mayUseWifi = async (): Promise<boolean> => {
  if (platformName === 'ios') {
    const state = await getLocationPermission();
    return state === 'reject' ? refuse(I18n.t('common.iosLocationRejectNotice')) : state !== 'permitting';
  }
  const { success, msg } = await requestPermission({ type: 'location', tipTextPre: I18n.t('common.bokta') });
  if (!success) return refuse(msg);
  return (await locationMode()) !== 0 || refuse(I18n.t('projectV2.needLocationService'));
};
