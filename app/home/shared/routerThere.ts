import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { isRestarted, sentAway } from '#/model/devices/sentAway';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { countProductTypeNum } from '#/model/topology/typeCounts';

/** Whether the main router is gone, as after its reset. Those that extended its Wi-Fi may still be there. */
export const lacksMain = ({ masterList }: NetworkRecord): boolean => masterList?.length === 0;

/** What the user has told the routers to do that are away now, if that is why. */
export const whyAway = ({ lnid, productTypeCountList, deviceList = [] }: NetworkRecord) => {
  const away = deviceList.filter((one) => !isOnlineNow(one));
  if (away.length && away.every(({ serialNumber }) => isRestarted(serialNumber))) return 'restarting';
  return sentAway(lnid, countProductTypeNum(productTypeCountList).onlineCount).what;
};

/** Why nothing can be changed at the home's router; nothing when it is there. */
export const routerTrouble = (home: NetworkRecord): string | undefined => {
  const { totalCount, onlineCount } = countProductTypeNum(home.productTypeCountList);
  if (totalCount && lacksMain(home)) return I18n.t('home.noMain');
  if (onlineCount) return undefined;
  return I18n.t(totalCount ? 'scene.offlineRouterTips' : 'scene.noRouterTips');
};

/** Whether the home has a router that is online. Says itself why not. */
export const routerThere = (network: NetworkRecord): boolean => {
  const trouble = routerTrouble(network);
  if (trouble) toast.showCenterTips(trouble, 4000);
  return !trouble;
};
