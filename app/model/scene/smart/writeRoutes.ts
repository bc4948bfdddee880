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

const plain = ({ sn, wanAlias, wanIp, lanIp, lanMask, lanDesc }: PolicyRouteEntry): PolicyRouteEntry => ({
  sn,
  wanAlias,
  wanIp,
  lanIp,
  lanMask,
  lanDesc,
});

export const readRoutes = async (network: NetworkRecord) =>
  demandList((await atCloud(network, getSmartScenePolicyRouter)).list);

export const hasRoute = (routes: PolicyRouteEntry[], { lanIp, wanIp }: PolicyRouteEntry) =>
  routes.some((route) => route.lanIp === lanIp && route.wanIp === wanIp);

/** Adds routes before it deletes others, so that no network is without its line meanwhile. */
export const writeRoutes = async (
  network: NetworkRecord,
  added: PolicyRouteEntry[],
  removedRoutes: PolicyRouteEntry[],
): Promise<void> => {
  if (added.length) {
    const list = added.map(plain);
    const isThere = async () => {
      const currentRoutes = await readRoutes(network);
      return list.every((route) => hasRoute(currentRoutes, route));
    };
    await changeAtCloud(network, (groupId) => configSmartScenePolicyRouter({ groupId, list }, program), isThere);
  }
  if (removedRoutes.length) {
    const list = removedRoutes.map(plain);
    const isGone = async () => {
      const currentRoutes = await readRoutes(network);
      return !list.some((route) => hasRoute(currentRoutes, route));
    };
    await changeAtCloud(network, (groupId) => deleteSmartScenePolicyRouter({ groupId, list }), isGone);
  }
};
