import { tell } from '#/components/overlay/tell';
import { getTargetRouteByName, goBackToPage } from '#/core/helpers/goBack';
import { refreshNetInfoDetail } from '#/core/helpers/refreshScreens';
import { back } from '#/core/navigation';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { countProductTypeNum } from '#/model/topology/typeCounts';

const isOffline = ({ productTypeCountList }: NetworkRecord) => {
  const { totalCount, onlineCount } = countProductTypeNum(productTypeCountList);
  return totalCount > 0 && !onlineCount;
};

/**
 * Says that the Wi-Fi is saved, and leaves its screens. On site it opens the home page: the phone may be on another
 * Wi-Fi. `wasOff`: it was new or off, so nobody has to join it again.
 */
export const leaveWifi = (network: NetworkRecord, fromNimbo: boolean, wasOff = false): void => {
  if (!fromNimbo) {
    tell('netInfo.confUpdateSuccess', I18n.t('netInfo.devInDealing2'));
    goBackToPage(undefined, 'HomeTabs');
    return;
  }
  const soonKey = wasOff ? 'netInfo.onSoon' : 'netInfo.devInDealing1';
  tell('netInfo.confUpdateSuccess', I18n.t(isOffline(network) ? 'netInfo.takenOverLater' : soonKey));
  refreshNetInfoDetail(true);
  back({ key: (getTargetRouteByName('NetWifiList') ?? getTargetRouteByName('HomeWifiList'))?.key });
};
