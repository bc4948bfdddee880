import { toast } from '#/core/helpers/toast';
import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { countProductTypeNum } from '#/model/topology/typeCounts';

/** Why nothing can be changed at the home's router; nothing when it is there. */
export const routerTrouble = ({ productTypeCountList }: NetworkRecord): string | undefined => {
  const { totalCount, onlineCount } = countProductTypeNum(productTypeCountList);
  if (onlineCount) return undefined;
  return I18n.t(totalCount ? 'scene.offlineRouterTips' : 'scene.noRouterTips');
};

/** Whether the home has a router that is online. Says itself why not. */
export const routerThere = (network: NetworkRecord): boolean => {
  const trouble = routerTrouble(network);
  if (trouble) toast.showCenterTips(trouble, 4000);
  return !trouble;
};
