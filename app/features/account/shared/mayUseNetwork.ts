import { tell } from '#/components/overlay/tell';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { getAppName, getNetWorkPermission } from '#/platform/phone';

/** Returns whether the application may use the network. If not, tells the user where to allow it. */
export const mayUseNetwork = async (): Promise<boolean> => {
  if ((await getNetWorkPermission()) !== 'reject') return true;
  await commonDelay(500);
  tell('common.notice', I18n.t('common.iosNetWorkRejectNotice', { appName: getAppName() }));
  return false;
};
