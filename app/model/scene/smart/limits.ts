import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getGwPortStatus } from '#/services/cloud/sceneProbe';
import {
  addSmartSceneIpFlow,
  configSmartSceneGlobalFlow,
  configSmartSceneIpFlow,
  deleteSmartSceneIpFlow,
  type GlobalFlowPort,
  getSmartSceneAllFlowConfig,
  type IpFlowPolicy,
} from '#/services/cloud/smartSceneFlow';
import { getNetworkType } from '../config/getNetworkType';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
import { demand, demandAnswer, write } from './asking';
import { getItemStartEndIp } from './vlanPools';

/** In kbit/s. */
const NO_LIMIT = 1000000;
const NO_GUARANTEE = 1;

const kilobits = (megabits: string, otherwise: number) => Number.parseInt(megabits, 10) * 1000 || otherwise;

const policyFor = (item: SceneBusinessItem): IpFlowPolicy => {
  const { isLimit, mode, downRate, upRate, downRateG, upRateG } = item.flowCfg;
  return {
    isEnable: isLimit,
    ...getItemStartEndIp(item),
    mode,
    comment: item.wireCfg.ssidName,
    maxAllDownRate: kilobits(downRate, NO_LIMIT),
    maxAllUpRate: kilobits(upRate, NO_LIMIT),
    minAllDownRate: kilobits(downRateG, NO_GUARANTEE),
    minAllUpRate: kilobits(upRateG, NO_GUARANTEE),
    intf: 'br-allwan',
  };
};

/** Limits hold only on lines whose bandwidth is known. */
const openLines = async (network: NetworkRecord, known: GlobalFlowPort[]): Promise<void> => {
  const sn = network.gwLayerDevices?.[0]?.serialNumber ?? '';
  const { data } = await demand(network, () => getGwPortStatus(sn));
  const isOvra = getNetworkType(network) === 'ovra';
  const lines = (data?.data ?? []).filter(({ type }) => type.toUpperCase() === 'WAN');
  const list = lines.map(({ alias }, i): GlobalFlowPort => {
    const portName = isOvra ? `br-wan${i || ''}` : alias;
    const { downwidth = NO_LIMIT, upwidth = NO_LIMIT } =
      known.find((line) => line.portName === portName) ?? known[0] ?? {};
    return { sn, portName, isEnable: true, downwidth, upwidth };
  });
  await write(network, (groupId) => configSmartSceneGlobalFlow({ groupId, list }));
};

const remove = (network: NetworkRecord, policy: IpFlowPolicy) =>
  write(network, (groupId) => deleteSmartSceneIpFlow({ groupId, list: [policy] }));

/** Gives a Wi-Fi its limits, or takes them away. */
export const writeLimits = async (
  network: NetworkRecord,
  item: SceneBusinessItem,
  before?: Partial<SceneBusinessItem>,
): Promise<void> => {
  const { enable, isLimit } = item.flowCfg;
  const isLimited = item.enable && isLimit;
  const { globalList = [], flowIpPolicyList = [] } = await (isLimited ? demand : demandAnswer)(
    network,
    getSmartSceneAllFlowConfig,
  );
  if (enable && isLimit) await openLines(network, globalList);
  const policy = policyFor(item);
  const present = flowIpPolicyList.find(
    ({ comment, ipStart }) => comment === policy.comment || ipStart === policy.ipStart,
  );
  // Under its former name and with its former addresses nobody would find it again.
  const former = before?.wireCfg?.ssidName;
  const left = flowIpPolicyList.find((one) => one !== present && !!former && one.comment === former);
  if (left) await remove(network, left);
  if (!isLimited) {
    if (present) await remove(network, present);
    return;
  }
  const put = present ? configSmartSceneIpFlow : addSmartSceneIpFlow;
  await write(network, (groupId) => put({ groupId, list: [policy] }));
};

/** The next business with these addresses would get them. */
export const deleteLimits = async (network: NetworkRecord, { wireCfg }: SceneBusinessItem): Promise<void> => {
  const { flowIpPolicyList = [] } = await demandAnswer(network, getSmartSceneAllFlowConfig);
  const own = flowIpPolicyList.find(({ comment }) => comment === wireCfg.ssidName);
  if (own) await remove(network, own);
};
