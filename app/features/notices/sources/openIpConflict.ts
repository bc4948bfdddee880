/*
 * Both alarm types open the same page, which gets the notice's data too.
 */
import { navigateByName } from '#/core/navigation';
import { addNoticeNavigator } from './alarmOpeners';

for (const warnType of [9008, 9009]) {
  addNoticeNavigator(warnType, async (network, noticeData) =>
    navigateByName('IpManageShowStatus', { network, noticeData }),
  );
}
