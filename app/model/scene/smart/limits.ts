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

/** Limits hold only on lines whose bandwidth is known. */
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
    // Others' limits were off, too.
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

/** Whose place a written one takes: the cloud knows it by its name, else by its first address. Two networks may have one name. */
const find = (rules: IpFlowPolicy[], { comment, ipStart }: IpFlowPolicy) =>
  rules.find((one) => one.comment === comment) ?? rules.find((one) => one.ipStart === ipStart);

/** Whether a limit has only another name and other addresses. */
const isSameLimit = (one: IpFlowPolicy, other: IpFlowPolicy) => {
  const { comment, ipStart, ipEnd, ...rest } = changedIn(one, other);
  return !Object.keys(rest).length;
};

/** `rule`: one that has been deleted to come again with another rate. `others`: those that were there beside it. */
type Owed = { rule?: IpFlowPolicy; others: IpFlowPolicy[] };

/**
 * Changes what the policy has other than `before`. A colleague may have given it another rate since, or deleted it: that stays.
 * `isBack`: so does what he has made of the same.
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
    return Object.keys(changes).length ? { now, next, isAlone: find(rules, next) === now } : undefined;
  };
  const run = async () => {
    const change = await readChange();
    if (!change) return;
    const { now, next, isAlone } = change;
    if (isAlone) return void (await atCloud(network, (groupId) => configSmartSceneIpFlow({ groupId, list: [next] })));
    // Another network's would be replaced.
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

/** `wanted`: the rules that stand in its place. A colleague's there is left alone. */
const removal = (network: NetworkRecord, policy: IpFlowPolicy, wanted: IpFlowPolicy[]): Step => {
  const back = adding(network, policy);
  const isOthers = (one: IpFlowPolicy) => one.ipStart === policy.ipStart && !wanted.some((own) => isSameRule(own, one));
  const isTaken = async () => (await readPolicies(network)).some(isOthers);
  return { ...removing(network, policy), undo: { run: async () => !(await isTaken()) && back.run(), isDone: isTaken } };
};

const change = (network: NetworkRecord, policy: IpFlowPolicy, others: IpFlowPolicy[], before?: IpFlowPolicy): Step => {
  if (before) {
    const owed: Owed = { others };
    const undo = replacing(network, before, policy, owed, true);
    // It takes more than one write beside a namesake, and `undo` sees what there is of it.
    return { ...replacing(network, policy, before, owed), isBegun: async () => true, undo };
  }
  const back = removing(network, policy);
  const add = adding(network, policy);
  const stands = isThere(network, policy);
  // What somebody else has made of it since stays.
  const isSet = async () => (await readPolicies(network)).some((one) => isSameRule(one, policy));
  return {
    run: async () => (await isSet()) || add.run(),
    isDone: isSet,
    undo: { run: async () => (await stands()) && back.run(), isDone: async () => !(await stands()) },
  };
};

/**
 * What makes the rules of them that are wanted: the new come first, so that no press finds less than the one before it.
 */
const stepsBetween = (network: NetworkRecord, rules: IpFlowPolicy[], wanted: IpFlowPolicy[]): Step[] => {
  const isIn = (list: IpFlowPolicy[], rule: IpFlowPolicy) => list.some((one) => CompareTwoObj(one, rule));
  let gone = rules.filter((rule) => !isIn(wanted, rule));
  const come = wanted.filter((rule) => !isIn(rules, rule));
  const written = come.map((rule) => {
    const own = gone.find((one) => isSameRule(one, rule)) ?? find(gone, rule);
    const before = own ?? gone.find((one) => isSameLimit(one, rule));
    gone = gone.filter((one) => one !== before);
    const others = rules.filter((one) => one !== before);
    return { isNew: !before, step: change(network, rule, others, before) };
  });
  const inOrder = [...written.filter(({ isNew }) => isNew), ...written.filter(({ isNew }) => !isNew)];
  return [...inOrder.map(({ step }) => step), ...gone.map((rule) => removal(network, rule, wanted))];
};

/** What has the limits of a network follow a change of its businesses. */
export const limitSteps = async (network: NetworkRecord, wanted: LimitChange): Promise<Step[]> => {
  const isLimited = wanted.pairs.some(({ was, is }) => [was, is].some((one) => one?.flowCfg?.isLimit));
  const read = () => atCloud(network, getSmartSceneAllFlowConfig);
  const config = await (isLimited ? read() : readIfPlanned(network, read));
  const rules = isLimited ? demandList(config?.flowIpPolicyList) : (config?.flowIpPolicyList ?? []);
  const steps = stepsBetween(network, rules, limitsAfter(rules, wanted));
  // Whoever sets one that the devices have kept since they were switched off as a whole sets nothing else.
  const isWanted = wanted.pairs.some(
    ({ was, is }) => is?.flowCfg?.isLimit && is.flowCfg.enable && (steps.length > 0 || !was?.flowCfg?.isLimit),
  );
  return isWanted ? [await enableLimits(network, config?.globalList ?? []), ...steps] : steps;
};

/** All who are in a network's VLANs, and the addresses there: those `before` a change, too. */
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
 * A Wi-Fi that another tool than the project's page has moved, renamed, made or deleted. `wlanId`: two may have one name; who has none
 * yet is the one in its new VLAN.
 */
export type MovedWifi = { was?: Place; is?: Place; wlanId?: number };

/** What that is for all that goes by addresses. */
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

/** The limits that hold in a network, with all who are in its VLANs. */
export const readLimits = async (network: NetworkRecord) => {
  const config = await readIfPlanned(network, () => atCloud(network, getSmartSceneAllFlowConfig));
  const { flowIpPolicyList: rules = [], globalList = [] } = config ?? {};
  const isOff = globalList.length > 0 && !globalList.some(({ isEnable }) => isEnable);
  return { rules: isOff ? [] : rules, ...(await readUsers(network)) };
};

/** Whose limit will hold for whom, where a Wi-Fi comes to others: a VLAN has one for all in it. */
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

/** The limits of addresses go along to other ones; without these they end. */
export const limitsAlong = async (
  network: NetworkRecord,
  from: NetworkAddresses,
  to?: NetworkAddresses,
): Promise<Step[]> => {
  const rules = (await readIfPlanned(network, () => readPolicies(network))) ?? [];
  return stepsBetween(network, rules, to ? withLimitMoved(rules, from, to) : withoutLimits(rules, from));
};
