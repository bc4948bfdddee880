import { tell } from '#/components/overlay/tell';
import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { getAppName, getNetWorkPermission } from '#/platform/phone';

/** Whether the system lets the application reach the network; when the user has forbidden it, he is told where. */
export const mayUseNetwork = async (): Promise<boolean> => {
  if ((await getNetWorkPermission()) !== 'reject') return true;
  await commonDelay(500);
  tell('common.notice', I18n.t('common.iosNetWorkRejectNotice', { appName: getAppName() }));
  return false;
};
