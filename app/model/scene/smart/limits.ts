import type { Step } from '#/core/changes/runSteps';
import { changedIn } from '#/core/helpers/changedIn';
import { CompareTwoObj } from '#/core/helpers/data';
import { atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { entriesOf, lineNumber } from '#/model/wan/lineEntries';
import { demandList } from '#/services/cloud/cloudCall';
import { getGwPortStatus } from '#/services/cloud/sceneProbe';
import {
  addSmartSceneIpFlow,
  configSmartSceneGlobalFlow,
  configSmartSceneIpFlow,
  deleteSmartSceneGlobalFlow,
  deleteSmartSceneIpFlow,
  type GlobalFlowPort,
  getSmartSceneAllFlowConfig,
  type IpFlowPolicy,
} from '#/services/cloud/smartSceneFlow';
import { isDefaultVlan } from '../config/cloudVlans';
import { getNetworkType } from '../config/getNetworkType';
import { IPTV_NAME } from '../config/sceneDefaults';
import {
  type Addresses,
  addressesIn,
  canonicalVlan,
  limitOf,
  type NetworkAddresses,
  withLimitMoved,
  withoutLimits,
} from '../needs/limitRules';
import { type LimitChange, type Limited, limitsAfter } from '../needs/limitsAfter';
import { readIfPlanned, readSceneSsids, readVlanPools } from './asking';

const DEFAULT_BANDWIDTH_KBPS = 1000000;

/** Returns the step that switches limits on as a whole: they apply only to Internet lines whose bandwidth is set. */
const enableLimits = async (network: NetworkRecord, known: GlobalFlowPort[]): Promise<Step> => {
  const sn = gatewaySnOf(network);
  const { data } = await atCloud(network, () => getGwPortStatus(sn));
  const isOvra = getNetworkType(network) === 'ovra';
  const lines = demandList(data?.data).filter(({ type }) => type.toUpperCase() === 'WAN');
  const names = lines.map(({ alias }, at) => (isOvra ? `br-wan${lineNumber(at)}` : alias));
  const { downwidth = DEFAULT_BANDWIDTH_KBPS, upwidth = DEFAULT_BANDWIDTH_KBPS } = known[0] ?? {};
  const fresh = (portName: string): GlobalFlowPort => ({ sn, portName, isEnable: true, downwidth, upwidth });
  const list = entriesOf(names, known, ({ portName }) => portName, fresh).map((line, at) => ({
    ...line,
    sn,
    portName: names[at] ?? line.portName,
    isEnable: true,
  }));
  const readOpen = async () => {
    const { globalList = [] } = await atCloud(network, getSmartSceneAllFlowConfig);
    return globalList.filter(({ isEnable }) => isEnable).map(({ portName }) => portName);
  };
  const closing: Step = {
    run: () => atCloud(network, (groupId) => deleteSmartSceneGlobalFlow({ groupId, list })),
    isDone: async () => !(await readOpen()).length,
  };
  return {
    run: () => atCloud(network, (groupId) => configSmartSceneGlobalFlow({ groupId, list })),
    isDone: async () => {
      const open = await readOpen();
      return list.every(({ portName }) => open.includes(portName));
    },
    // If limits were off before, undo switches them off again: those of other networks would apply, too.
    undo: known.some(({ isEnable }) => isEnable) ? undefined : closing,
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

const isSameRule = (one: IpFlowPolicy, other: IpFlowPolicy) =>
  one.comment === other.comment && one.ipStart === other.ipStart;

/**
 * Finds the rule that a written one replaces: the cloud looks for its name, then for its first address. Two
 * networks may have the same name.
 */
const findReplaced = (rules: IpFlowPolicy[], { comment, ipStart }: IpFlowPolicy) =>
  rules.find((one) => one.comment === comment) ?? rules.find((one) => one.ipStart === ipStart);

/** Whether two limits differ only in name and addresses. */
const isSameLimit = (one: IpFlowPolicy, other: IpFlowPolicy) => {
  const { comment, ipStart, ipEnd, ...rest } = changedIn(one, other);
  return !Object.keys(rest).length;
};

type Owed = {
  /** A rule that was deleted and has to be added again with another rate. */
  rule?: IpFlowPolicy;
  /** The other rules before the change. */
  others: IpFlowPolicy[];
};

/**
 * Writes what `policy` has other than `before`. If another user has changed the rest of the rule since, or deleted it, that
 * stays. `isBack`: for undo, which also keeps another user's changes to the same fields.
 */
const replacing = (
  network: NetworkRecord,
  policy: IpFlowPolicy,
  before: IpFlowPolicy,
  owed: Owed,
  isBack = false,
): Step => {
  const own = Object.entries(changedIn(policy, before));
  const changesOf = (now: IpFlowPolicy) => {
    const isOwn = ([name]: [string, unknown]) =>
      !isBack || now[name as keyof IpFlowPolicy] === before[name as keyof IpFlowPolicy];
    return changedIn<Partial<IpFlowPolicy>>(Object.fromEntries(own.filter(isOwn)), now);
  };
  const readChange = async () => {
    const rules = await readPolicies(network);
    const isAt = (known: IpFlowPolicy) => (one: IpFlowPolicy) => isSameRule(one, known);
    const isRenamed = (one: IpFlowPolicy) =>
      one.ipStart === before.ipStart && !owed.others.some((other) => isSameRule(one, other));
    const now = rules.find(isAt(before)) ?? rules.find(isAt(policy)) ?? rules.find(isRenamed);
    if (!now) return owed.rule && { next: { ...owed.rule, ...changesOf(owed.rule) } };
    const changes = changesOf(now);
    const next = { ...now, ...changes };
    return Object.keys(changes).length ? { now, next, isAlone: findReplaced(rules, next) === now } : undefined;
  };
  const run = async () => {
    const change = await readChange();
    if (!change) return;
    const { now, next, isAlone } = change;
    if (isAlone) return void (await atCloud(network, (groupId) => configSmartSceneIpFlow({ groupId, list: [next] })));
    // A simple write would replace the rule of another network.
    const isMoved = !!now && !isSameRule(now, next);
    if (now && !isMoved) {
      owed.rule = next;
      await removing(network, now).run();
    }
    if (!(await isThere(network, next)())) await adding(network, next).run();
    owed.rule = undefined;
    if (isMoved) await removing(network, now).run();
  };
  return { run, isDone: async () => !(await readChange()) };
};

/** Deletes a rule. Undo doesn't add it again if another user has set one at its addresses. `wanted`: the rules of this change. */
const removal = (network: NetworkRecord, policy: IpFlowPolicy, wanted: IpFlowPolicy[]): Step => {
  const back = adding(network, policy);
  const isOthers = (one: IpFlowPolicy) => one.ipStart === policy.ipStart && !wanted.some((own) => isSameRule(own, one));
  const isTaken = async () => (await readPolicies(network)).some(isOthers);
  return { ...removing(network, policy), undo: { run: async () => !(await isTaken()) && back.run(), isDone: isTaken } };
};

const changeStep = (
  network: NetworkRecord,
  policy: IpFlowPolicy,
  others: IpFlowPolicy[],
  before?: IpFlowPolicy,
): Step => {
  if (before) {
    const owed: Owed = { others };
    const undo = replacing(network, before, policy, owed, true);
    // If another rule has the same name, this takes several writes. `undo` finds out which of them were made.
    return { ...replacing(network, policy, before, owed), isBegun: async () => true, undo };
  }
  const back = removing(network, policy);
  const add = adding(network, policy);
  const stands = isThere(network, policy);
  // If another user has changed it since, that stays.
  const isSet = async () => (await readPolicies(network)).some((one) => isSameRule(one, policy));
  return {
    run: async () => (await isSet()) || add.run(),
    isDone: isSet,
    undo: { run: async () => (await stands()) && back.run(), isDone: async () => !(await stands()) },
  };
};

/**
 * Returns the steps that turn `rules` into `wanted`. New rules come first, so that a further attempt never finds fewer of them.
 */
const stepsBetween = (network: NetworkRecord, rules: IpFlowPolicy[], wanted: IpFlowPolicy[]): Step[] => {
  const isIn = (list: IpFlowPolicy[], rule: IpFlowPolicy) => list.some((one) => CompareTwoObj(one, rule));
  let gone = rules.filter((rule) => !isIn(wanted, rule));
  const come = wanted.filter((rule) => !isIn(rules, rule));
  const written = come.map((rule) => {
    const own = gone.find((one) => isSameRule(one, rule)) ?? findReplaced(gone, rule);
    const before = own ?? gone.find((one) => isSameLimit(one, rule));
    gone = gone.filter((one) => one !== before);
    const others = rules.filter((one) => one !== before);
    return { isNew: !before, step: changeStep(network, rule, others, before) };
  });
  const inOrder = [...written.filter(({ isNew }) => isNew), ...written.filter(({ isNew }) => !isNew)];
  return [...inOrder.map(({ step }) => step), ...gone.map((rule) => removal(network, rule, wanted))];
};

/** Returns the steps that adapt the limits of a network to a change of its businesses. */
export const limitSteps = async (network: NetworkRecord, wanted: LimitChange): Promise<Step[]> => {
  const isLimited = wanted.pairs.some(({ was, is }) => [was, is].some((one) => one?.flowCfg?.isLimit));
  const read = () => atCloud(network, getSmartSceneAllFlowConfig);
  const config = await (isLimited ? read() : readIfPlanned(network, read));
  const rules = isLimited ? demandList(config?.flowIpPolicyList) : (config?.flowIpPolicyList ?? []);
  const steps = stepsBetween(network, rules, limitsAfter(rules, wanted));
  // Limits may be switched off as a whole while the gateway keeps its rules. Setting the same limit again then changes no rule,
  // but has to switch them on.
  const isWanted = wanted.pairs.some(
    ({ was, is }) => is?.flowCfg?.isLimit && is.flowCfg.enable && (steps.length > 0 || !was?.flowCfg?.isLimit),
  );
  return isWanted ? [await enableLimits(network, config?.globalList ?? []), ...steps] : steps;
};

/** The businesses in a network's VLANs, and the addresses of these. `former`: the addresses before a change. */
export type Users = { users: Limited[]; addresses: Addresses; former?: Addresses };

export const readUsers = async (network: NetworkRecord, before?: Users): Promise<Users> => {
  const [vlans, ssids] = await Promise.all([readVlanPools(network, true), readSceneSsids(network)]);
  const wired = vlans.filter(
    ({ vlanId, networkType = '', desc }) =>
      !isDefaultVlan(vlanId) && (/^(ALL|WIRED)$/.test(networkType) || desc === IPTV_NAME),
  );
  const users: Limited[] = [
    ...ssids.map(({ ssidName, vlanId, wlanId }) => ({ name: ssidName, vlan: vlanId || 1, wlanId: Number(wlanId) })),
    ...wired.map(({ desc, vlanId }) => ({ name: desc, vlan: vlanId, isWired: true })),
  ];
  return { users, addresses: addressesIn(vlans), former: before?.addresses };
};

type Place = { name: string; vlan: string };

/**
 * A Wi-Fi that another tool than the project's page has moved, renamed, added or deleted. `wlanId`: tells it from others with the
 * same name. Without it, the VLAN does.
 */
export type MovedWifi = { was?: Place; is?: Place; wlanId?: number };

/** Returns the change that settings by address have to follow. */
export const wifiChange = ({ users, addresses, former }: Users, { was, is, wlanId: known }: MovedWifi): LimitChange => {
  const isSame = (one: Limited) =>
    known ? one.wlanId === known : canonicalVlan(one.vlan) === canonicalVlan((is ?? was)?.vlan ?? 1);
  const isOwn = (one: Limited) => !one.isWired && [was?.name, is?.name].includes(one.name) && isSame(one);
  const wlanId = known ?? users.find(isOwn)?.wlanId;
  return {
    now: former ?? addresses,
    next: addresses,
    pairs: was ? [{ was: { ...was, wlanId }, is }] : [],
    others: users.filter((one) => !isOwn(one)),
  };
};

/** Returns the limits that apply in a network, with the businesses in its VLANs. */
export const readLimits = async (network: NetworkRecord) => {
  const config = await readIfPlanned(network, () => atCloud(network, getSmartSceneAllFlowConfig));
  const { flowIpPolicyList: rules = [], globalList = [] } = config ?? {};
  const isOff = globalList.length > 0 && !globalList.some(({ isEnable }) => isEnable);
  return { rules: isOff ? [] : rules, ...(await readUsers(network)) };
};

/**
 * Returns which businesses will share a limit with a Wi-Fi that moves to `vlan`, or undefined if there is none: a VLAN has one
 * limit for all in it. `isTheirs`: they had the limit before.
 */
export const limitShared = (
  { rules, ...users }: Awaited<ReturnType<typeof readLimits>>,
  own: { name: string; vlan: string; wlanId?: number } | undefined,
  vlan: string,
): { isTheirs: boolean; names: string[] } | undefined => {
  const there = users.addresses.get(canonicalVlan(vlan));
  const isOwn = (one: Limited) => one.name === own?.name && (!own.wlanId || one.wlanId === own.wlanId);
  const others = users.users.filter((one) => canonicalVlan(one.vlan) === canonicalVlan(vlan) && !isOwn(one));
  if (!there || !others.length) return undefined;
  const moved = own && { was: own, is: { ...own, vlan }, wlanId: own.wlanId };
  const after = moved ? limitsAfter(rules, wifiChange(users, moved)) : rules;
  const [was, is] = [rules, after].map((all) => limitOf(all, there));
  return is?.isEnable ? { isTheirs: !!was, names: others.map(({ name }) => name) } : undefined;
};

/** Returns the steps that move the limits of a network to other addresses, or delete them if there are none. */
export const limitsAlong = async (
  network: NetworkRecord,
  from: NetworkAddresses,
  to?: NetworkAddresses,
): Promise<Step[]> => {
  const rules = (await readIfPlanned(network, () => readPolicies(network))) ?? [];
  return stepsBetween(network, rules, to ? withLimitMoved(rules, from, to) : withoutLimits(rules, from));
};
