import { I18n } from '#/core/text/I18n';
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
import { type Outcome, outcomeOf } from './asking';

const program = sceneProgramKeyList.policyRoute.key;

const plain = ({ sn, wanAlias, wanIp, lanIp, lanMask, lanDesc }: PolicyRouteEntry): PolicyRouteEntry => ({
  sn,
  wanAlias,
  wanIp,
  lanIp,
  lanMask,
  lanDesc,
});

const readRoutes = async (network: NetworkRecord) =>
  demandList((await atCloud(network, getSmartScenePolicyRouter)).list);

const has = (routes: PolicyRouteEntry[], { lanIp, wanIp }: PolicyRouteEntry) =>
  routes.some((one) => one.lanIp === lanIp && one.wanIp === wanIp);

/** Adds routes, and then deletes others: no network is without its line meanwhile. */
export const writeRoutes = async (
  network: NetworkRecord,
  added: PolicyRouteEntry[],
  gone: PolicyRouteEntry[],
): Promise<void> => {
  if (added.length) {
    const list = added.map(plain);
    const isThere = async () => {
      const now = await readRoutes(network);
      return list.every((one) => has(now, one));
    };
    await changeAtCloud(network, (groupId) => configSmartScenePolicyRouter({ groupId, list }, program), isThere);
  }
  if (gone.length) {
    const list = gone.map(plain);
    const isGone = async () => {
      const now = await readRoutes(network);
      return !list.some((one) => has(now, one));
    };
    await changeAtCloud(network, (groupId) => deleteSmartScenePolicyRouter({ groupId, list }), isGone);
  }
};

/** Which network goes to the Internet by which line. One without a line goes by any. */
export const setPolicyRouter = (network: NetworkRecord, wanted: PolicyRouteEntry[]): Promise<Outcome> =>
  outcomeOf(async () => {
    const present = await readRoutes(network);
    const added = wanted.filter((one) => one.wanIp && one.wanAlias && !has(present, one));
    const gone = present.filter(({ lanIp }) => !wanted.some((one) => one.lanIp === lanIp && one.wanAlias));
    await writeRoutes(network, added, gone);
    return I18n.t('common.saveConfigOk');
  });
