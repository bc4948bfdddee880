import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { explainOffline, isRestarting, isUpdating } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { countProductTypeNum, sumCounts } from '#/model/topology/typeCounts';

/** Whether the main router is gone, as after its reset. Routers that extended its Wi-Fi may still be there. */
export const lacksMain = ({ masterList }: NetworkRecord): boolean => masterList?.length === 0;

/** Returns why routers are offline if the user has caused it, for example by a restart. */
export const whyAway = ({ lnid, productTypeCountList = [], deviceList = [] }: NetworkRecord) => {
  const offlineDevices = deviceList.filter((device) => !isOnlineNow(device));
  if (offlineDevices.some(isRestarting)) return 'restarting';
  if (offlineDevices.length) return isUpdating(lnid) ? 'updating' : undefined;
  // Until the routers are listed, only their number is known.
  return explainOffline({ lnid }, sumCounts(productTypeCountList)).task;
};

const awayTexts = { restarting: 'devDetail.restartingText', updating: 'deviceUpdate.keepPower' };

/** Returns why the home's router can't be changed now, or undefined if it can. */
export const routerTroubleOf = (home: NetworkRecord): string | undefined => {
  const { totalCount, onlineCount } = countProductTypeNum(home.productTypeCountList);
  if (totalCount && lacksMain(home)) return I18n.t('home.noMain');
  // Routers that only extend the Wi-Fi may still be online.
  if (onlineCount && (home.masterList?.some(isOnlineNow) ?? true)) return undefined;
  const awayReason = totalCount ? whyAway(home) : undefined;
  if (awayReason) return I18n.t(awayTexts[awayReason]);
  return I18n.t(totalCount ? 'scene.offlineRouterTips' : 'scene.noRouterTips');
};

/** Whether the home has a router that is online. If not, tells the user why. */
export const requireOnlineRouter = (network: NetworkRecord): boolean => {
  const trouble = routerTroubleOf(network);
  if (trouble) toast.showCenterTips(trouble, 4000);
  return !trouble;
};
