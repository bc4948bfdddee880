import { atCloud, changeAtCloud } from '#/model/cloud/atCloud';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import {
  configSmartScenePolicyRouter,
  deleteSmartScenePolicyRouter,
  getSmartScenePolicyRouter,
  type PolicyRouteEntry,
} from '#/services/cloud/smartSceneFlow';
import { sceneProgramKeyList } from '../sceneTables';

const program = sceneProgramKeyList.policyRoute.key;

/** Returns only the fields that the cloud takes. */
const writableRouteOf = ({ sn, wanAlias, wanIp, lanIp, lanMask, lanDesc }: PolicyRouteEntry): PolicyRouteEntry => ({
  sn,
  wanAlias,
  wanIp,
  lanIp,
  lanMask,
  lanDesc,
});

export const readRoutes = async (network: NetworkRecord) =>
  demandList((await atCloud(network, getSmartScenePolicyRouter)).list);

/** Whether a list has a route from the same network to the same Internet line. */
export const hasRoute = (routes: PolicyRouteEntry[], { lanIp, wanIp }: PolicyRouteEntry) =>
  routes.some((route) => route.lanIp === lanIp && route.wanIp === wanIp);

/** Adds routes, then deletes others: in this order no network is without its Internet line meanwhile. */
export const writeRoutes = async (
  network: NetworkRecord,
  newRoutes: PolicyRouteEntry[],
  deletedRoutes: PolicyRouteEntry[],
): Promise<void> => {
  if (newRoutes.length) {
    const list = newRoutes.map(writableRouteOf);
    const areAdded = async () => {
      const currentRoutes = await readRoutes(network);
      return list.every((route) => hasRoute(currentRoutes, route));
    };
    await changeAtCloud(network, (groupId) => configSmartScenePolicyRouter({ groupId, list }, program), areAdded);
  }
  if (deletedRoutes.length) {
    const list = deletedRoutes.map(writableRouteOf);
    const areDeleted = async () => {
      const currentRoutes = await readRoutes(network);
      return !list.some((route) => hasRoute(currentRoutes, route));
    };
    await changeAtCloud(network, (groupId) => deleteSmartScenePolicyRouter({ groupId, list }), areDeleted);
  }
};
