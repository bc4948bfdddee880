import { I18n } from '#/core/text/I18n';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  configSmartScenePolicyRouter,
  deleteSmartScenePolicyRouter,
  getSmartScenePolicyRouter,
  type PolicyRouteEntry,
} from '#/services/cloud/smartSceneFlow';
import { sceneProgramKeyList } from '../sceneTables';
import { demand, type Outcome, outcomeOf, write } from './asking';

const program = sceneProgramKeyList.policyRoute.key;

const plain = ({ sn, wanAlias, wanIp, lanIp, lanMask, lanDesc }: PolicyRouteEntry): PolicyRouteEntry => ({
  sn,
  wanAlias,
  wanIp,
  lanIp,
  lanMask,
  lanDesc,
});

/** Which network goes to the Internet by which line. One without a line goes by any. */
export const setPolicyRouter = (network: NetworkRecord, wanted: PolicyRouteEntry[]): Promise<Outcome> =>
  outcomeOf(async () => {
    const read = async () => (await demand(network, getSmartScenePolicyRouter)).list ?? [];
    const present = await read();
    const has = (routes: PolicyRouteEntry[], { lanIp, wanIp }: PolicyRouteEntry) =>
      routes.some((one) => one.lanIp === lanIp && one.wanIp === wanIp);
    const added = wanted.filter((one) => one.wanIp && one.wanAlias && !has(present, one)).map(plain);
    const gone = present.filter(({ lanIp }) => !wanted.some((one) => one.lanIp === lanIp && one.wanAlias)).map(plain);
    if (gone.length) {
      await write(
        network,
        (groupId) => deleteSmartScenePolicyRouter({ groupId, list: gone }),
        async () => {
          const now = await read();
          return !gone.some((one) => has(now, one));
        },
      );
    }
    if (added.length) {
      await write(
        network,
        (groupId) => configSmartScenePolicyRouter({ groupId, list: added }, program),
        async () => {
          const now = await read();
          return added.every((one) => has(now, one));
        },
      );
    }
    return I18n.t('common.saveConfigOk');
  });
