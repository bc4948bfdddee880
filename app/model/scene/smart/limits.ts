import type { Step } from '#/core/goOn';
import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { askIfAny, atCloud } from '#/model/cloud/atCloud';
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
import type { FlowCfg, IpRange, SceneBusinessItem } from '../config/SceneWorkConfig';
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
const opening = async (network: NetworkRecord, known: GlobalFlowPort[]): Promise<Step> => {
  const sn = gatewaySnOf(network);
  const { data } = await atCloud(network, () => getGwPortStatus(sn));
  const isOvra = getNetworkType(network) === 'ovra';
  const lines = (data?.data ?? []).filter(({ type }) => type.toUpperCase() === 'WAN');
  const list = lines.map(({ alias }, i): GlobalFlowPort => {
    const portName = isOvra ? `br-wan${i || ''}` : alias;
    const { downwidth = NO_LIMIT, upwidth = NO_LIMIT } =
      known.find((line) => line.portName === portName) ?? known[0] ?? {};
    return { sn, portName, isEnable: true, downwidth, upwidth };
  });
  return {
    run: () => atCloud(network, (groupId) => configSmartSceneGlobalFlow({ groupId, list })),
    isDone: async () => {
      const { globalList } = await atCloud(network, getSmartSceneAllFlowConfig);
      const isOpen = (name: string) => globalList?.some(({ portName, isEnable }) => portName === name && isEnable);
      return list.every(({ portName }) => isOpen(portName));
    },
  };
};

const readPolicies = async (network: NetworkRecord) =>
  demandList((await atCloud(network, getSmartSceneAllFlowConfig)).flowIpPolicyList);

const isThere = (network: NetworkRecord, policy: IpFlowPolicy) => async () =>
  (await readPolicies(network)).some((one) => !Object.keys(changedIn(policy, one)).length);

const removing = (network: NetworkRecord, policy: IpFlowPolicy): Step => ({
  run: () => atCloud(network, (groupId) => deleteSmartSceneIpFlow({ groupId, list: [policy] })),
  isDone: async () => !(await isThere(network, policy)()),
});

const adding = (network: NetworkRecord, policy: IpFlowPolicy): Step => ({
  run: () => atCloud(network, (groupId) => addSmartSceneIpFlow({ groupId, list: [policy] })),
  isDone: isThere(network, policy),
});

/** Takes the place of the policy with its name, else of that with its first address. */
const replacing = (network: NetworkRecord, policy: IpFlowPolicy): Step => ({
  run: () => atCloud(network, (groupId) => configSmartSceneIpFlow({ groupId, list: [policy] })),
  isDone: isThere(network, policy),
});

const removal = (network: NetworkRecord, policy: IpFlowPolicy): Step => ({
  ...removing(network, policy),
  undo: adding(network, policy),
});

const change = (network: NetworkRecord, policy: IpFlowPolicy, before?: IpFlowPolicy): Step => {
  const back = before ? replacing(network, before) : removing(network, policy);
  const stands = isThere(network, policy);
  return {
    ...(before ? replacing(network, policy) : adding(network, policy)),
    // What somebody else has made of it since stays.
    undo: { run: async () => (await stands()) && back.run(), isDone: async () => !(await stands()) },
  };
};

/** Wi-Fis in one VLAN share a policy, which has the name of one of them: now that of the one that stays. */
const renaming = (network: NetworkRecord, policy: IpFlowPolicy, comment: string) =>
  change(network, { ...policy, comment }, policy);

/**
 * What gives a Wi-Fi its limits, or takes away those that `before` had. Limits that nobody has edited go with its name and its
 * addresses, also when they couldn't be read for `before`. `heir`: another Wi-Fi in the VLAN that it leaves.
 */
export const limitSteps = async (
  network: NetworkRecord,
  item: SceneBusinessItem,
  before?: Partial<SceneBusinessItem>,
  heir?: string,
): Promise<Step[]> => {
  const { flowCfg, wireCfg, enable } = item;
  const was = before?.flowCfg;
  const isLimited = enable && flowCfg.isLimit;
  const isEnded = !!was?.isLimit && !isLimited;
  const config = await (isLimited || isEnded ? atCloud : askIfAny)(network, getSmartSceneAllFlowConfig);
  const all = isEnded ? demandList(config.flowIpPolicyList) : (config.flowIpPolicyList ?? []);
  const left = heir ? all.find(({ ipStart }) => ipStart === before?.ipRange?.ipaddr) : undefined;
  const isInherited = left && heir && left.comment === before?.wireCfg?.ssidName;
  const steps = isInherited ? [renaming(network, left, heir)] : [];
  const policies = all.filter((one) => one !== left);
  const named = (name?: string) => policies.find(({ comment }) => !!name && comment === name);
  const startingAt = (address?: string) => policies.find(({ ipStart }) => !!address && ipStart === address);

  const formerOwn = named(before?.wireCfg?.ssidName);
  const own = named(wireCfg.ssidName) ?? formerOwn;
  // That of the VLAN's addresses may have the name of another one in it.
  const shared = startingAt(before?.ipRange?.ipaddr);
  const present = own ?? shared;
  const former = formerOwn ?? shared;
  // A new one doesn't get those of a Wi-Fi that had its name.
  if (isEnded || (!before && !isLimited)) return present ? [...steps, removal(network, present)] : steps;
  if (!isLimited && !present) return steps;
  const wanted = policyFor(item, was, present ?? left);
  const { ipStart, ipEnd, comment } = wanted;
  const policy = isLimited || !present ? wanted : { ...present, ipStart, ipEnd, comment };
  const isKept = Object.entries(policy).every(
    ([name, value]) => present?.[name as keyof IpFlowPolicy] === value || (name === 'comment' && !own),
  );
  if (present && isKept) return steps;

  if (isLimited && flowCfg.enable) steps.push(await opening(network, config.globalList ?? []));
  const replaced = named(comment) ?? startingAt(ipStart);
  steps.push(change(network, policy, replaced));
  // Under its former name and with its former addresses nobody would find it again.
  if (former && former !== replaced) steps.push(removal(network, former));
  return steps;
};

/** The next business with these addresses would get them. `isAlone`: nobody else has them now. `heir`: another Wi-Fi has. */
export const limitRemoval = async (
  network: NetworkRecord,
  { wireCfg, flowCfg, ipRange }: SceneBusinessItem,
  isAlone: boolean,
  heir?: string,
): Promise<Step[]> => {
  const ask = flowCfg.isLimit ? atCloud : askIfAny;
  const { flowIpPolicyList = [] } = await ask(network, getSmartSceneAllFlowConfig);
  const own =
    flowIpPolicyList.find(({ comment }) => comment === wireCfg.ssidName) ??
    flowIpPolicyList.find(({ ipStart }) => isAlone && !!ipStart && ipStart === ipRange.ipaddr);
  if (!own) return [];
  return [heir && own.ipStart === ipRange.ipaddr ? renaming(network, own, heir) : removal(network, own)];
};

/** A network of cables has the limits of its addresses: they go along to other ones, and end where it has none any more. */
export const limitsAlong = async (network: NetworkRecord, from: IpRange, to?: IpRange): Promise<Step[]> => {
  const next = to?.ipaddr ? getItemStartEndIp({ ipRange: to }) : undefined;
  if (!from.ipaddr || (next && CompareTwoObj(next, getItemStartEndIp({ ipRange: from })))) return [];
  const { flowIpPolicyList = [] } = await askIfAny(network, getSmartSceneAllFlowConfig);
  const own = flowIpPolicyList.find(({ ipStart }) => ipStart === from.ipaddr);
  // The cloud knows them by their names, too: a change would replace that of a Wi-Fi with the same one.
  const isAlone = flowIpPolicyList.filter(({ comment }) => comment === own?.comment).length === 1;
  if (!own || (next && !isAlone)) return [];
  return [next ? change(network, { ...own, ...next }, own) : removal(network, own)];
};
