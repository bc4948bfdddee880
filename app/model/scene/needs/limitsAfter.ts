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
  /** What else is in the VLANs, and stays there. */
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
 * Returns whether a rule was set for `business`, not for one of the `otherBusinesses` in its VLAN. "Set up all networks
 * at once" names rules after the business, whose Wi-Fi may have another name. Such a rule belongs to the first Wi-Fi of
 * the VLAN.
 */
const isFor = ({ comment }: IpFlowPolicy, business: LimitedBusiness, otherBusinesses: LimitedBusiness[]) => {
  if (comment === business.name) return true;
  const { wlanId } = business;
  const isForMainWifi = isStoredText('sceneConfig.mainWifi', comment);
  if (!wlanId || (isIn(business, 1) && !isForMainWifi)) return false;
  const isFirstWifi = otherBusinesses.every((other) => wlanId < (other.wlanId ?? Number.POSITIVE_INFINITY));
  return isFirstWifi && !otherBusinesses.some(({ name }) => name === comment);
};

/** A business that leaves its VLAN or is deleted, and takes the speed limit along. */
type Departure = {
  pair: Pair;
  /** The VLAN that it leaves. */
  vlan: number;
  takenLimit: IpFlowPolicy;
  /** The limit that the VLAN then keeps. */
  remainingLimit?: IpFlowPolicy;
};

/**
 * Returns the Wi-Fis and wired networks that leave their VLAN or are deleted, and take its speed limit along: that was
 * set for them, or the VLAN is then empty. If a Wi-Fi stays in the VLAN, the VLAN keeps a copy of the limit under the
 * name of that Wi-Fi. If only wired networks stay, it keeps none: their forms couldn't show it.
 */
const departuresOf = (currentLimits: VlanLimits, change: LimitChange): Departure[] =>
  change.pairs.flatMap((pair): Departure[] => {
    const { oldBusiness } = pair;
    if (!oldBusiness || !isMoved(pair)) return [];
    const vlan = canonicalVlan(oldBusiness.vlan);
    const limit = currentLimits.get(vlan);
    const remainingBusinesses = businessesStayingIn(vlan, change);
    // VLAN 1 is never empty: the devices themselves are in it.
    const isVlanEmpty = !remainingBusinesses.length && vlan !== 1;
    const takesLimit = limit && (isVlanEmpty || isFor(limit, oldBusiness, remainingBusinesses));
    if (!takesLimit) return [];
    const remainingWifi = remainingBusinesses.find(({ isWired }) => !isWired);
    const remainingLimit = remainingWifi && { ...limit, comment: remainingWifi.name };
    return [{ pair, vlan, takenLimit: limit, remainingLimit }];
  });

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
 * Returns the speed limit of a VLAN once a Wi-Fi or wired network (`newBusiness`) has been added, moved or changed
 * there, or undefined if the VLAN then has none:
 * - A limit that the user has set in its form replaces the VLAN's.
 * - If it comes from another VLAN, it brings its limit along, unless others here have one already.
 * - If the user has switched its limit off, the VLAN has none.
 * - Otherwise the VLAN keeps its limit, under the new name if it was named after this Wi-Fi or network.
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
  const isSwitchedOff = isLimited(oldBusiness) && isEdited;
  if (isSwitchedOff) return undefined;
  const isNamedAfterIt = limit && limit.comment === oldBusiness?.name;
  return isNamedAfterIt ? { ...limit, comment: name } : limit;
};

/**
 * Returns the speed limit of each VLAN after the user's change of Wi-Fis and wired networks: first `departures` take
 * their limits out of the VLANs that they leave, then each changed Wi-Fi or network sets the limit of the VLAN that it
 * is in now. The limits may still have old addresses, or none.
 */
const vlanLimitsAfter = (
  currentLimits: VlanLimits,
  departures: Departure[],
  { pairs, others }: LimitChange,
): VlanLimits => {
  const limits = new Map(currentLimits);
  for (const { vlan, remainingLimit } of departures) limits.set(vlan, remainingLimit);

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

/** Returns the limits for the addresses that their VLANs have after the change. VLANs without addresses get none. */
const withNewAddresses = (limits: VlanLimits, { currentSubnets, nextSubnets }: LimitChange): VlanLimits => {
  const newLimits: VlanLimits = new Map();
  for (const [vlan, limit] of limits) {
    const oldSubnet = currentSubnets.get(vlan);
    const newSubnet = nextSubnets.get(vlan);
    if (!limit || !newSubnet) continue;
    const isSubnetUnchanged = oldSubnet && CompareTwoObj(oldSubnet, newSubnet);
    // The rule's range may differ a little from the VLAN's. It stays as it is if the VLAN does.
    const keepsAddresses = limit.ipStart && isSubnetUnchanged;
    const { ipStart, ipEnd } = newSubnet;
    newLimits.set(vlan, keepsAddresses ? limit : { ...limit, ipStart, ipEnd });
  }
  return newLimits;
};

/** Returns the addresses that no network has after the change. One that only gets another VLAN keeps its addresses. */
const endedSubnetsOf = ({ currentSubnets, nextSubnets }: LimitChange): NetworkAddresses[] => {
  const isStillUsed = ({ ipStart, netMask }: NetworkAddresses) =>
    [...nextSubnets.values()].some((subnet) => isRepeatIPAddress(subnet.ipStart, subnet.netMask, ipStart, netMask));
  const deletedVlans = [...currentSubnets].filter(([vlan]) => !nextSubnets.has(vlan));
  return deletedVlans.map(([, subnet]) => subnet).filter((subnet) => !isStillUsed(subnet));
};

/**
 * Returns the gateway's list of speed limits as it has to be after the user has changed Wi-Fis, wired networks or
 * VLANs. A rule of this list limits a range of addresses. The rule for all addresses of a VLAN is the VLAN's limit:
 * everything in the VLAN shares it.
 *
 * Example: The Wi-Fis "Guests" and "Bar" are in VLAN 30, whose limit is a rule named "Guests". The user moves "Guests"
 * to VLAN 40. Then the rule "Guests" is for the addresses of VLAN 40, and VLAN 30 keeps a copy of it, named "Bar".
 */
export const limitsAfter = (rules: IpFlowPolicy[], change: LimitChange): IpFlowPolicy[] => {
  const currentLimits: VlanLimits = new Map();
  for (const [vlan, subnet] of change.currentSubnets) currentLimits.set(vlan, limitOf(rules, subnet));
  // Which Wi-Fis and wired networks leave their VLAN, and which limits they take along.
  const departures = departuresOf(currentLimits, change);
  const newLimits = withNewAddresses(vlanLimitsAfter(currentLimits, departures, change), change);

  // Rules for single clients stay, except those of ended networks: the next network with their addresses would get
  // them.
  const endedSubnets = endedSubnetsOf(change);
  const isOutdated = (rule: IpFlowPolicy) => endedSubnets.some((subnet) => isWithin(rule, subnet));

  const vlanOfRule = new Map<IpFlowPolicy, number>();
  for (const [vlan, limit] of currentLimits) if (limit) vlanOfRule.set(limit, vlan);
  // The new limit of a VLAN takes the place of the old one in the list.
  const remainingRules = rules.flatMap((rule) => {
    const vlan = vlanOfRule.get(rule);
    if (vlan !== undefined) return newLimits.get(vlan) ?? [];
    return isOutdated(rule) ? [] : rule;
  });
  // These VLANs had no limit before.
  const addedRules = [...newLimits].flatMap(([vlan, limit]) => (limit && !currentLimits.get(vlan) ? limit : []));
  return [...remainingRules, ...addedRules];
};

/** Without `to`, no network has the addresses any more. */
export type Move = [from: NetworkAddresses, to?: NetworkAddresses];

/**
 * Returns the old and the new addresses of each VLAN that gets other ones. If everything in a VLAN leaves for another,
 * otherwise empty VLAN, the new addresses are those of that VLAN. If everything is deleted or leaves for VLANs that
 * others use, there are only old addresses: settings for them can't follow into a VLAN that others use.
 */
export const movesOf = (change: LimitChange): Move[] => {
  const { currentSubnets, nextSubnets, pairs } = change;
  const isOccupied = (vlan: number) => vlan === 1 || businessesStayingIn(vlan, change).length > 0;
  /** Returns the VLAN whose addresses replace those of `vlan`: the same one or another, or undefined if none does. */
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
