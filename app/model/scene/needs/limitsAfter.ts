import { CompareTwoObj } from '#/core/helpers/data';
import { isRepeatIPAddress } from '#/core/helpers/ipv4';
import { isStoredText } from '#/core/text/storedTexts';
import type { IpFlowPolicy } from '#/services/cloud/smartSceneFlow';
import type { FlowCfg } from '../config/SceneWorkConfig';
import {
  type Addresses,
  canonicalVlan,
  isWithin,
  limitOf,
  limitRuleOf,
  type NetworkAddresses,
  type Rule,
} from './limitRules';

/** A Wi-Fi or a wired network in its VLAN, with the limit that its form shows, if it shows any. */
export type LimitedBusiness = {
  name: string;
  vlan: number | string;
  isWired?: boolean;
  wlanId?: number;
  flowCfg?: FlowCfg;
};

type Pair = { oldBusiness?: LimitedBusiness; newBusiness?: LimitedBusiness };

/** The rule that holds in each VLAN. */
type VlanLimits = Map<number, IpFlowPolicy | undefined>;

/** `limitsAfter` fills in the addresses of the VLAN. */
const NO_ADDRESSES: Rule = { ipStart: '', ipEnd: '' };

const isLimited = (business?: LimitedBusiness) => !!business?.flowCfg?.isLimit && business.flowCfg.enable;

export type LimitChange = {
  /** The addresses of the VLANs before the change. */
  currentSubnets: Addresses;
  /** The same after it, without deleted VLANs. */
  nextSubnets: Addresses;
  /** The businesses that are changed, added or deleted. */
  pairs: Pair[];
  others: LimitedBusiness[];
};

const isIn = (business: LimitedBusiness, vlan: number) => canonicalVlan(business.vlan) === vlan;
const isMoved = ({ oldBusiness, newBusiness }: Pair) =>
  !oldBusiness || !newBusiness || canonicalVlan(oldBusiness.vlan) !== canonicalVlan(newBusiness.vlan);

/** Returns the businesses that are in a VLAN before and after the change. */
const businessesStayingIn = (vlan: number, { pairs, others }: LimitChange): LimitedBusiness[] => {
  const unmovedBusinesses = pairs.filter((pair) => !isMoved(pair)).flatMap(({ newBusiness }) => newBusiness ?? []);
  return [...others, ...unmovedBusinesses].filter((business) => isIn(business, vlan));
};

/**
 * Returns whether a rule was set for `business`, not for one of the `otherBusinesses` in its VLAN. "Set up all networks at once"
 * names rules after the business, whose Wi-Fi may have another name. Such a rule belongs to the first Wi-Fi of the VLAN.
 */
const isFor = ({ comment }: IpFlowPolicy, business: LimitedBusiness, otherBusinesses: LimitedBusiness[]) => {
  if (comment === business.name) return true;
  const { wlanId } = business;
  const isForMainWifi = isStoredText('sceneConfig.mainWifi', comment);
  if (!wlanId || (isIn(business, 1) && !isForMainWifi)) return false;
  const isFirstWifi = otherBusinesses.every((other) => wlanId < (other.wlanId ?? Number.POSITIVE_INFINITY));
  return isFirstWifi && !otherBusinesses.some(({ name }) => name === comment);
};

/** What happens to the speed limits when a business leaves its VLAN or is deleted. */
type Departure = {
  pair: Pair;
  vlan: number;
  /** The limit that the business takes along. */
  takenLimit?: IpFlowPolicy;
  /** The limit that the VLAN then keeps. */
  remainingLimit?: IpFlowPolicy;
  /** Rules with its name at addresses that its network no longer has, because another tool has changed them. */
  orphanedRules: IpFlowPolicy[];
};

/**
 * Works out what happens to the speed limits of VLANs that a Wi-Fi or wired network leaves. A limit moves with the one
 * it was set for. A Wi-Fi that stays keeps a copy under its own name; a wired network doesn't, because its form
 * couldn't show it.
 */
const departuresOf = (rules: IpFlowPolicy[], currentLimits: VlanLimits, change: LimitChange): Departure[] => {
  const vlanLimits = [...currentLimits.values()];
  const isInOtherVlan = (rule: IpFlowPolicy, vlan: number) =>
    [...change.currentSubnets].some(([otherVlan, subnet]) => otherVlan !== vlan && isWithin(rule, subnet));

  return change.pairs.flatMap((pair): Departure[] => {
    const { oldBusiness, newBusiness } = pair;
    if (!oldBusiness || !isMoved(pair)) return [];
    const vlan = canonicalVlan(oldBusiness.vlan);
    // A form that shows limits has shown that this business has none, so an orphaned one must not come back in the new VLAN.
    const isShown = !!newBusiness && !!oldBusiness.flowCfg;
    const isOrphaned = (rule: IpFlowPolicy) =>
      rule.comment === oldBusiness.name && !vlanLimits.includes(rule) && !isInOtherVlan(rule, vlan);
    const orphanedRules = isShown ? [] : rules.filter(isOrphaned);

    const limit = currentLimits.get(vlan) ?? orphanedRules[0];
    const remainingBusinesses = businessesStayingIn(vlan, change);
    const isLeft = !remainingBusinesses.length && vlan !== 1;
    if (!limit || !(isLeft || isFor(limit, oldBusiness, remainingBusinesses))) return [{ pair, vlan, orphanedRules }];
    const remainingWifi = remainingBusinesses.find(({ isWired }) => !isWired);
    const remainingLimit: IpFlowPolicy | undefined = remainingWifi && { ...limit, comment: remainingWifi.name };
    return [{ pair, vlan, takenLimit: limit, remainingLimit, orphanedRules }];
  });
};

type JoinedVlan = {
  /** The speed limit of the VLAN without this business. */
  limit?: IpFlowPolicy;
  /** The limit that the business takes along from the VLAN that it leaves. */
  takenLimit?: IpFlowPolicy;
  /** The limit that its old VLAN had. */
  oldLimit?: IpFlowPolicy;
  /** No other business is in the VLAN. */
  isAlone: boolean;
};

/**
 * Returns the speed limit of a VLAN once a Wi-Fi or wired network has been added, moved or changed there: the one that
 * the user set for it, the one that it brings along, or the one that the VLAN has already.
 */
const limitWith = (
  pair: Pair,
  newBusiness: LimitedBusiness,
  { limit, takenLimit, oldLimit, isAlone }: JoinedVlan,
): IpFlowPolicy | undefined => {
  const { oldBusiness } = pair;
  const { name, flowCfg } = newBusiness;
  const isEdited = !!flowCfg && !CompareTwoObj(flowCfg, oldBusiness?.flowCfg ?? {});
  if (flowCfg && isLimited(newBusiness) && (isMoved(pair) || isEdited)) {
    return limitRuleOf(flowCfg, name, NO_ADDRESSES, oldBusiness?.flowCfg, oldLimit);
  }
  if (isMoved(pair)) {
    const bringsLimit = takenLimit && !isEdited && (!limit || isAlone);
    return bringsLimit ? { ...takenLimit, ...NO_ADDRESSES, comment: name } : limit;
  }
  if (isLimited(oldBusiness) && isEdited) return undefined;
  const isNamedAfterIt = limit && limit.comment === oldBusiness?.name;
  return isNamedAfterIt ? { ...limit, comment: name } : limit;
};

/**
 * Returns the speed limit of each VLAN after the user's change of Wi-Fis and wired networks. `departures`: which of
 * them leave a VLAN, and the limits that they take along.
 */
const vlanLimitsAfter = (
  currentLimits: VlanLimits,
  departures: Departure[],
  { pairs, others }: LimitChange,
): VlanLimits => {
  const limits = new Map(currentLimits);
  for (const { vlan, takenLimit, remainingLimit } of departures) if (takenLimit) limits.set(vlan, remainingLimit);

  const allBusinesses = [...others, ...pairs.flatMap(({ newBusiness }) => newBusiness ?? [])];
  const hasLimit = ({ newBusiness }: Pair) => isLimited(newBusiness);
  // Businesses with a limit come last, so that theirs applies.
  const sortedPairs = [...pairs.filter((pair) => !hasLimit(pair)), ...pairs.filter(hasLimit)];
  for (const pair of sortedPairs) {
    const { oldBusiness, newBusiness } = pair;
    if (!newBusiness) continue;
    const vlan = canonicalVlan(newBusiness.vlan);
    const limit = limitWith(pair, newBusiness, {
      limit: limits.get(vlan),
      takenLimit: departures.find((departure) => departure.pair === pair)?.takenLimit,
      oldLimit: oldBusiness && currentLimits.get(canonicalVlan(oldBusiness.vlan)),
      isAlone: !allBusinesses.some((business) => business !== newBusiness && isIn(business, vlan)),
    });
    if (limit !== limits.get(vlan)) limits.set(vlan, limit);
  }
  return limits;
};

/** Returns the addresses that no network has after the change. One that only gets another VLAN keeps its addresses. */
const endedSubnetsOf = ({ currentSubnets, nextSubnets }: LimitChange): NetworkAddresses[] => {
  const isStillUsed = ({ ipStart, netMask }: NetworkAddresses) =>
    [...nextSubnets.values()].some((subnet) => isRepeatIPAddress(subnet.ipStart, subnet.netMask, ipStart, netMask));
  const deletedVlans = [...currentSubnets].filter(([vlan]) => !nextSubnets.has(vlan));
  return deletedVlans.map(([, subnet]) => subnet).filter((subnet) => !isStillUsed(subnet));
};

/**
 * Returns the gateway's rules for speed limits after the user has changed Wi-Fis, wired networks or their VLANs. A VLAN
 * has one limit for everything in it, which follows it to other addresses. What joins a VLAN with a limit sets it for
 * the others, too.
 */
export const limitsAfter = (rules: IpFlowPolicy[], change: LimitChange): IpFlowPolicy[] => {
  const { currentSubnets, nextSubnets } = change;
  const currentLimits: VlanLimits = new Map();
  for (const [vlan, subnet] of currentSubnets) currentLimits.set(vlan, limitOf(rules, subnet));
  const departures = departuresOf(rules, currentLimits, change);
  const nextLimits = vlanLimitsAfter(currentLimits, departures, change);

  /** Returns the rule of a VLAN with its addresses after the change, or an empty list if it has none. */
  const ruleFor = (vlan: number): IpFlowPolicy[] => {
    const [limit, oldSubnet, newSubnet] = [nextLimits.get(vlan), currentSubnets.get(vlan), nextSubnets.get(vlan)];
    if (!limit || !newSubnet) return [];
    const hasAddresses = limit.ipStart && oldSubnet && CompareTwoObj(oldSubnet, newSubnet);
    return [hasAddresses ? limit : { ...limit, ipStart: newSubnet.ipStart, ipEnd: newSubnet.ipEnd }];
  };

  // The rules of ended networks go, or the next network with their addresses would get them.
  const endedSubnets = endedSubnetsOf(change);
  const isOutdated = (rule: IpFlowPolicy) =>
    endedSubnets.some((subnet) => isWithin(rule, subnet)) ||
    departures.some(({ orphanedRules }) => orphanedRules.includes(rule));

  const vlanOf = (rule: IpFlowPolicy) => [...currentLimits.keys()].findLast((vlan) => currentLimits.get(vlan) === rule);
  const remainingRules = rules.flatMap((rule) => {
    const vlan = vlanOf(rule);
    if (vlan !== undefined) return ruleFor(vlan);
    return isOutdated(rule) ? [] : [rule];
  });
  const newRules = [...nextLimits.keys()].filter((vlan) => !currentLimits.get(vlan)).flatMap(ruleFor);
  return [...remainingRules, ...newRules];
};

/** Without `to`, no network has the addresses any more. */
export type Move = [from: NetworkAddresses, to?: NetworkAddresses];

/**
 * Returns which ranges of addresses move, each as the old and the new one; only the old one if its addresses end. A
 * VLAN moves if its addresses change, or if everything in it leaves for another VLAN that is otherwise empty. Nothing
 * moves along into a VLAN that others use.
 */
export const movesOf = (change: LimitChange): Move[] => {
  const { currentSubnets, nextSubnets, pairs } = change;
  const isOccupied = (vlan: number) => vlan === 1 || businessesStayingIn(vlan, change).length > 0;
  /** Returns the VLAN in which the businesses of a VLAN are after the change, or undefined if its addresses end. */
  const destinationOf = (vlan: number) => {
    const leavingPairs = pairs.filter((pair) => pair.oldBusiness && isMoved(pair) && isIn(pair.oldBusiness, vlan));
    if (!leavingPairs.length || isOccupied(vlan)) return vlan;
    const newVlans = leavingPairs.flatMap(({ newBusiness }) => (newBusiness ? canonicalVlan(newBusiness.vlan) : []));
    return newVlans.find((newVlan) => !isOccupied(newVlan));
  };

  return [...currentSubnets].flatMap(([vlan, oldSubnet]): Move[] => {
    const destination = destinationOf(vlan);
    if (destination === undefined) return [[oldSubnet]];
    const newSubnet = nextSubnets.get(destination);
    return newSubnet && !CompareTwoObj(oldSubnet, newSubnet) ? [[oldSubnet, newSubnet]] : [];
  });
};
