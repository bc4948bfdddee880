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
  const names = lines.map(({ alias }, index) => (isOvra ? `br-wan${lineNumber(index)}` : alias));
  const { downwidth = DEFAULT_BANDWIDTH_KBPS, upwidth = DEFAULT_BANDWIDTH_KBPS } = known[0] ?? {};
  const fresh = (portName: string): GlobalFlowPort => ({ sn, portName, isEnable: true, downwidth, upwidth });
  const list = entriesOf(names, known, ({ portName }) => portName, fresh).map((line, index) => ({
    ...line,
    sn,
    portName: names[index] ?? line.portName,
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
  (await readPolicies(network)).some((speedLimit) => !Object.keys(changedIn(policy, speedLimit)).length);

const removing = (network: NetworkRecord, policy: IpFlowPolicy): Step => ({
  run: () => atCloud(network, (groupId) => deleteSmartSceneIpFlow({ groupId, list: [policy] })),
  isDone: async () => !(await isThere(network, policy)()),
});

const adding = (network: NetworkRecord, policy: IpFlowPolicy): Step => ({
  run: () => atCloud(network, (groupId) => addSmartSceneIpFlow({ groupId, list: [policy] })),
  isDone: isThere(network, policy),
});

const isSameRule = (speedLimit: IpFlowPolicy, otherSpeedLimit: IpFlowPolicy) =>
  speedLimit.comment === otherSpeedLimit.comment && speedLimit.ipStart === otherSpeedLimit.ipStart;

/**
 * Finds the rule that a written one replaces: the cloud looks for its name, then for its first address. Two
 * networks may have the same name.
 */
const findReplaced = (rules: IpFlowPolicy[], { comment, ipStart }: IpFlowPolicy) =>
  rules.find((speedLimit) => speedLimit.comment === comment) ??
  rules.find((speedLimit) => speedLimit.ipStart === ipStart);

/** Whether two limits differ only in name and addresses. */
const isSameLimit = (speedLimit: IpFlowPolicy, otherSpeedLimit: IpFlowPolicy) => {
  const { comment, ipStart, ipEnd, ...rest } = changedIn(speedLimit, otherSpeedLimit);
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
  const changes = Object.entries(changedIn(policy, before));
  const changesOf = (currentSpeedLimit: IpFlowPolicy) => {
    const isOwn = ([name]: [string, unknown]) =>
      !isBack || currentSpeedLimit[name as keyof IpFlowPolicy] === before[name as keyof IpFlowPolicy];
    return changedIn<Partial<IpFlowPolicy>>(Object.fromEntries(changes.filter(isOwn)), currentSpeedLimit);
  };
  const readChange = async () => {
    const rules = await readPolicies(network);
    const isAt = (knownSpeedLimit: IpFlowPolicy) => (speedLimit: IpFlowPolicy) =>
      isSameRule(speedLimit, knownSpeedLimit);
    const isRenamed = (speedLimit: IpFlowPolicy) =>
      speedLimit.ipStart === before.ipStart &&
      !owed.others.some((otherSpeedLimit) => isSameRule(speedLimit, otherSpeedLimit));
    const currentSpeedLimit = rules.find(isAt(before)) ?? rules.find(isAt(policy)) ?? rules.find(isRenamed);
    if (!currentSpeedLimit) return owed.rule && { next: { ...owed.rule, ...changesOf(owed.rule) } };
    const changes = changesOf(currentSpeedLimit);
    const next = { ...currentSpeedLimit, ...changes };
    return Object.keys(changes).length
      ? { now: currentSpeedLimit, next, isAlone: findReplaced(rules, next) === currentSpeedLimit }
      : undefined;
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

/** Deletes a rule. Undo doesn't add it again if another user has set one at its addresses. `wantedSpeedLimits`: the rules of this change. */
const removal = (network: NetworkRecord, policy: IpFlowPolicy, wantedSpeedLimits: IpFlowPolicy[]): Step => {
  const back = adding(network, policy);
  const isOthers = (speedLimit: IpFlowPolicy) =>
    speedLimit.ipStart === policy.ipStart &&
    !wantedSpeedLimits.some((wantedLimit) => isSameRule(wantedLimit, speedLimit));
  const isTaken = async () => (await readPolicies(network)).some(isOthers);
  return { ...removing(network, policy), undo: { run: async () => !(await isTaken()) && back.run(), isDone: isTaken } };
};

const changeStep = (
  network: NetworkRecord,
  policy: IpFlowPolicy,
  otherSpeedLimits: IpFlowPolicy[],
  before?: IpFlowPolicy,
): Step => {
  if (before) {
    const owed: Owed = { others: otherSpeedLimits };
    const undo = replacing(network, before, policy, owed, true);
    // If another rule has the same name, this takes several writes. `undo` finds out which of them were made.
    return { ...replacing(network, policy, before, owed), isBegun: async () => true, undo };
  }
  const back = removing(network, policy);
  const add = adding(network, policy);
  const stands = isThere(network, policy);
  // If another user has changed it since, that stays.
  const isSet = async () => (await readPolicies(network)).some((speedLimit) => isSameRule(speedLimit, policy));
  return {
    run: async () => (await isSet()) || add.run(),
    isDone: isSet,
    undo: { run: async () => (await stands()) && back.run(), isDone: async () => !(await stands()) },
  };
};

/**
 * Returns the steps that turn `rules` into `wantedSpeedLimits`. New rules come first, so that a further attempt never finds fewer of them.
 */
const stepsBetween = (network: NetworkRecord, rules: IpFlowPolicy[], wantedSpeedLimits: IpFlowPolicy[]): Step[] => {
  const isIn = (list: IpFlowPolicy[], rule: IpFlowPolicy) => list.some((speedLimit) => CompareTwoObj(speedLimit, rule));
  let removedSpeedLimits = rules.filter((rule) => !isIn(wantedSpeedLimits, rule));
  const come = wantedSpeedLimits.filter((rule) => !isIn(rules, rule));
  const written = come.map((rule) => {
    const oldLimit =
      removedSpeedLimits.find((speedLimit) => isSameRule(speedLimit, rule)) ?? findReplaced(removedSpeedLimits, rule);
    const before = oldLimit ?? removedSpeedLimits.find((speedLimit) => isSameLimit(speedLimit, rule));
    removedSpeedLimits = removedSpeedLimits.filter((speedLimit) => speedLimit !== before);
    const otherSpeedLimits = rules.filter((speedLimit) => speedLimit !== before);
    return { isNew: !before, step: changeStep(network, rule, otherSpeedLimits, before) };
  });
  const inOrder = [...written.filter(({ isNew }) => isNew), ...written.filter(({ isNew }) => !isNew)];
  return [
    ...inOrder.map(({ step }) => step),
    ...removedSpeedLimits.map((rule) => removal(network, rule, wantedSpeedLimits)),
  ];
};

/** Returns the steps that adapt the limits of a network to a change of its businesses. */
export const limitSteps = async (network: NetworkRecord, wanted: LimitChange): Promise<Step[]> => {
  const isLimited = wanted.pairs.some(({ oldBusiness, newBusiness }) =>
    [oldBusiness, newBusiness].some((business) => business?.flowCfg?.isLimit),
  );
  const read = () => atCloud(network, getSmartSceneAllFlowConfig);
  const config = await (isLimited ? read() : readIfPlanned(network, read));
  const rules = isLimited ? demandList(config?.flowIpPolicyList) : (config?.flowIpPolicyList ?? []);
  const steps = stepsBetween(network, rules, limitsAfter(rules, wanted));
  // Limits may be switched off as a whole while the gateway keeps its rules. Setting the same limit again then changes no rule,
  // but has to switch them on.
  const isWanted = wanted.pairs.some(
    ({ oldBusiness, newBusiness }) =>
      newBusiness?.flowCfg?.isLimit &&
      newBusiness.flowCfg.enable &&
      (steps.length > 0 || !oldBusiness?.flowCfg?.isLimit),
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

type NamedVlan = { name: string; vlan: string };

/**
 * A Wi-Fi that another tool than the project's page has moved, renamed, added or deleted. `wlanId`: tells it from others with the
 * same name. Without it, the VLAN does.
 */
export type MovedWifi = { oldBusiness?: NamedVlan; newBusiness?: NamedVlan; wlanId?: number };

/** Returns the change that settings by address have to follow. */
export const wifiChange = (
  { users, addresses, former }: Users,
  { oldBusiness: oldWifi, newBusiness: newWifi, wlanId: known }: MovedWifi,
): LimitChange => {
  const isSame = (business: Limited) =>
    known ? business.wlanId === known : canonicalVlan(business.vlan) === canonicalVlan((newWifi ?? oldWifi)?.vlan ?? 1);
  const isOwn = (business: Limited) =>
    !business.isWired && [oldWifi?.name, newWifi?.name].includes(business.name) && isSame(business);
  const wlanId = known ?? users.find(isOwn)?.wlanId;
  return {
    currentSubnets: former ?? addresses,
    nextSubnets: addresses,
    pairs: oldWifi ? [{ oldBusiness: { ...oldWifi, wlanId }, newBusiness: newWifi }] : [],
    others: users.filter((business) => !isOwn(business)),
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
  movedWifi: { name: string; vlan: string; wlanId?: number } | undefined,
  vlan: string,
): { isTheirs: boolean; names: string[] } | undefined => {
  const existingSubnet = users.addresses.get(canonicalVlan(vlan));
  const isOwn = (business: Limited) =>
    business.name === movedWifi?.name && (!movedWifi.wlanId || business.wlanId === movedWifi.wlanId);
  const otherBusinesses = users.users.filter(
    (business) => canonicalVlan(business.vlan) === canonicalVlan(vlan) && !isOwn(business),
  );
  if (!existingSubnet || !otherBusinesses.length) return undefined;
  const moved = movedWifi && { oldBusiness: movedWifi, newBusiness: { ...movedWifi, vlan }, wlanId: movedWifi.wlanId };
  const after = moved ? limitsAfter(rules, wifiChange(users, moved)) : rules;
  const [oldLimit, newLimit] = [rules, after].map((allSpeedLimits) => limitOf(allSpeedLimits, existingSubnet));
  return newLimit?.isEnable ? { isTheirs: !!oldLimit, names: otherBusinesses.map(({ name }) => name) } : undefined;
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
