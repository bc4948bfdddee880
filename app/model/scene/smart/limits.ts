import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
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
import { kilobits } from '../config/pushRows';
import type { FlowCfg, SceneBusinessItem } from '../config/SceneWorkConfig';
import { demand, demandAnswer, write } from './asking';
import { getItemStartEndIp } from './vlanPools';

/** In Kbps. */
const NO_LIMIT = 1000000;
const NO_GUARANTEE = 1;

/** A rate that nobody has edited stays as it is in `present`: an item has it rounded. */
const policyFor = (item: SceneBusinessItem, before?: FlowCfg, present?: IpFlowPolicy): IpFlowPolicy => {
  const { flowCfg, wireCfg } = item;
  const rate = (name: 'downRate' | 'upRate' | 'downRateG' | 'upRateG', read: number | undefined, otherwise: number) =>
    read && before?.isLimit && before[name] === flowCfg[name] ? read : kilobits(flowCfg[name], otherwise);
  return {
    isEnable: flowCfg.isLimit,
    ...getItemStartEndIp(item),
    mode: flowCfg.mode,
    comment: wireCfg.ssidName,
    maxAllDownRate: rate('downRate', present?.maxAllDownRate, NO_LIMIT),
    maxAllUpRate: rate('upRate', present?.maxAllUpRate, NO_LIMIT),
    minAllDownRate: rate('downRateG', present?.minAllDownRate, NO_GUARANTEE),
    minAllUpRate: rate('upRateG', present?.minAllUpRate, NO_GUARANTEE),
    intf: 'br-allwan',
  };
};

/** Limits hold only on lines whose bandwidth is known. */
const openLines = async (network: NetworkRecord, known: GlobalFlowPort[]): Promise<void> => {
  const sn = gatewaySnOf(network);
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

/** Wi-Fis in one VLAN share a policy, which has the name of one of them: now that of the one that stays. */
const rename = (network: NetworkRecord, policy: IpFlowPolicy, comment: string) =>
  write(network, (groupId) => configSmartSceneIpFlow({ groupId, list: [{ ...policy, comment }] }));

/**
 * Gives a Wi-Fi its limits, or takes away those that `before` had. Limits that nobody has edited go with its name and its
 * addresses, also when they couldn't be read for `before`. `heir`: another Wi-Fi in the VLAN that it leaves.
 */
export const writeLimits = async (
  network: NetworkRecord,
  item: SceneBusinessItem,
  before?: Partial<SceneBusinessItem>,
  heir?: string,
): Promise<void> => {
  const { flowCfg, wireCfg, enable } = item;
  const was = before?.flowCfg;
  const isLimited = enable && flowCfg.isLimit;
  const isEnded = !!was?.isLimit && !isLimited;
  const config = await (isLimited || isEnded ? demand : demandAnswer)(network, getSmartSceneAllFlowConfig);
  const all = isEnded ? demandList(config.flowIpPolicyList) : (config.flowIpPolicyList ?? []);
  const left = heir ? all.find(({ ipStart }) => ipStart === before?.ipRange?.ipaddr) : undefined;
  if (left && heir && left.comment === before?.wireCfg?.ssidName) await rename(network, left, heir);
  const policies = all.filter((one) => one !== left);
  const named = (name?: string) => policies.find(({ comment }) => !!name && comment === name);
  const startingAt = (address?: string) => policies.find(({ ipStart }) => !!address && ipStart === address);

  const former = named(before?.wireCfg?.ssidName);
  const own = named(wireCfg.ssidName) ?? former;
  const present = own ?? startingAt(before?.ipRange?.ipaddr);
  // A new one doesn't get those of a Wi-Fi that had its name.
  if (isEnded || (!before && !isLimited)) {
    if (present) await remove(network, present);
    return;
  }
  if (!isLimited && !own) return;
  const wanted = policyFor(item, was, present ?? left);
  const { ipStart, ipEnd, comment } = wanted;
  const policy = isLimited || !own ? wanted : { ...own, ipStart, ipEnd, comment };
  // The policy may have the name of another one in the VLAN.
  const isThere = Object.entries(policy).every(
    ([name, value]) => present?.[name as keyof IpFlowPolicy] === value || (name === 'comment' && !own),
  );
  if (present && isThere) return;

  if (isLimited && flowCfg.enable) await openLines(network, config.globalList ?? []);
  const replaced = named(comment) ?? startingAt(ipStart);
  // Under its former name and with its former addresses nobody would find it again.
  if (former && former !== replaced) await remove(network, former);
  const put = replaced ? configSmartSceneIpFlow : addSmartSceneIpFlow;
  await write(network, (groupId) => put({ groupId, list: [policy] }));
};

/** The next business with these addresses would get them. `isAlone`: nobody else has them now. `heir`: another Wi-Fi has. */
export const deleteLimits = async (
  network: NetworkRecord,
  { wireCfg, flowCfg, ipRange }: SceneBusinessItem,
  isAlone: boolean,
  heir?: string,
): Promise<void> => {
  const ask = flowCfg.isLimit ? demand : demandAnswer;
  const { flowIpPolicyList = [] } = await ask(network, getSmartSceneAllFlowConfig);
  const own =
    flowIpPolicyList.find(({ comment }) => comment === wireCfg.ssidName) ??
    flowIpPolicyList.find(({ ipStart }) => isAlone && !!ipStart && ipStart === ipRange.ipaddr);
  if (!own) return;
  await (heir && own.ipStart === ipRange.ipaddr ? rename(network, own, heir) : remove(network, own));
};
