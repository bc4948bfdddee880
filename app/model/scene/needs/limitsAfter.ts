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
  limitRow,
  type NetworkAddresses,
  type Rule,
  withoutLimits,
} from './limitRules';

/** A Wi-Fi or a network of cables in its VLAN, with the limit that its form shows, if it shows any. */
export type Limited = { name: string; vlan: number | string; isWired?: boolean; wlanId?: number; flowCfg?: FlowCfg };

type Pair = { oldBusiness?: Limited; newBusiness?: Limited };

/** The rule that holds in each VLAN. */
type VlanLimits = Map<number, IpFlowPolicy | undefined>;

/** `ruleFor` fills in the addresses. */
const NO_ADDRESSES: Rule = { ipStart: '', ipEnd: '' };

const isLimited = (business?: Limited) => !!business?.flowCfg?.isLimit && business.flowCfg.enable;

export type LimitChange = {
  /** The addresses of the VLANs before the change. */
  currentSubnets: Addresses;
  /** The same after it, without deleted VLANs. */
  nextSubnets: Addresses;
  /** The businesses that are changed, added or deleted. */
  pairs: Pair[];
  others: Limited[];
};

const isIn = (business: Limited, vlan: number) => canonicalVlan(business.vlan) === vlan;
const isMoved = ({ oldBusiness, newBusiness }: Pair) =>
  !oldBusiness || !newBusiness || canonicalVlan(oldBusiness.vlan) !== canonicalVlan(newBusiness.vlan);

/**
 * Returns whether a rule was set for `business`, not for one of the `otherBusinesses` in its VLAN. "Set up all networks at once" names rules
 * after the business, whose Wi-Fi may have another name. Such a rule belongs to the first Wi-Fi of the VLAN.
 */
const isFor = ({ comment }: IpFlowPolicy, business: Limited, otherBusinesses: Limited[]) => {
  if (comment === business.name) return true;
  if (!business.wlanId || (canonicalVlan(business.vlan) === 1 && !isStoredText('sceneConfig.mainWifi', comment)))
    return false;
  const { wlanId } = business;
  return otherBusinesses.every(
    (otherBusiness) => otherBusiness.name !== comment && wlanId < (otherBusiness.wlanId ?? Number.POSITIVE_INFINITY),
  );
};

/**
 * Works out which speed limits stay when businesses leave their VLANs, and which move along. A limit moves with the business it
 * was set for. A Wi-Fi that stays keeps a copy under its own name; a wired network doesn't, because its form couldn't show it.
 */
const limitsAfterLeaving = (
  rules: IpFlowPolicy[],
  current: VlanLimits,
  { currentSubnets, pairs, others }: LimitChange,
) => {
  const remainingLimits = new Map(current);
  const brought = new Map<Pair, IpFlowPolicy>();
  const orphaned = new Set<IpFlowPolicy>();
  const currentLimits = [...current.values()];
  const staying = [...others, ...pairs.flatMap((pair) => (pair.newBusiness && !isMoved(pair) ? pair.newBusiness : []))];
  /**
   * Finds the rules with the business's name at addresses that its network no longer has, because another tool has changed them.
   */
  const findOrphaned = ({ name, vlan }: Limited) =>
    rules.filter((rule) => {
      const isOthers = [...currentSubnets].some(
        ([one, addresses]) => one !== canonicalVlan(vlan) && isWithin(rule, addresses),
      );
      return rule.comment === name && !currentLimits.includes(rule) && !isOthers;
    });
  for (const pair of pairs) {
    const { oldBusiness, newBusiness } = pair;
    if (!oldBusiness || !isMoved(pair)) continue;
    const from = canonicalVlan(oldBusiness.vlan);
    // The form has shown that this business has no limit, so an orphaned one must not come back in the new VLAN.
    const lost = newBusiness && oldBusiness.flowCfg ? [] : findOrphaned(oldBusiness);
    for (const rule of lost) orphaned.add(rule);
    const oldLimit = current.get(from) ?? lost[0];
    const remaining = staying.filter((business) => isIn(business, from));
    const successor = remaining.find(({ isWired }) => !isWired);
    if (!oldLimit || ((remaining.length || from === 1) && !isFor(oldLimit, oldBusiness, remaining))) continue;
    remainingLimits.set(from, successor && { ...oldLimit, comment: successor.name });
    brought.set(pair, oldLimit);
  }
  return { left: remainingLimits, brought, orphaned };
};

/**
 * Returns the rules after a change. A VLAN has one limit for all businesses in it. The limit follows the VLAN to other addresses.
 * A business that joins with a limit sets it for the others, too.
 */
export const limitsAfter = (rules: IpFlowPolicy[], change: LimitChange): IpFlowPolicy[] => {
  const { currentSubnets, nextSubnets, pairs, others } = change;
  const current: VlanLimits = new Map(
    [...currentSubnets].map(([vlan, addresses]) => [vlan, limitOf(rules, addresses)]),
  );
  const { left: newLimits, brought, orphaned } = limitsAfterLeaving(rules, current, change);
  const allBusinesses = [...others, ...pairs.flatMap(({ newBusiness }) => newBusiness ?? [])];

  // Businesses with a limit come last, so that theirs applies.
  const inOrder = [...pairs].sort(
    (one, other) => Number(isLimited(one.newBusiness)) - Number(isLimited(other.newBusiness)),
  );
  for (const pair of inOrder) {
    const { oldBusiness, newBusiness } = pair;
    if (!newBusiness) continue;
    const vlan = canonicalVlan(newBusiness.vlan);
    const vlanLimit = newLimits.get(vlan);
    const isEdited = !!newBusiness.flowCfg && !CompareTwoObj(newBusiness.flowCfg, oldBusiness?.flowCfg ?? {});
    if (newBusiness.flowCfg && isLimited(newBusiness) && (isMoved(pair) || isEdited)) {
      const before = oldBusiness && current.get(canonicalVlan(oldBusiness.vlan));
      newLimits.set(vlan, limitRow(newBusiness.flowCfg, newBusiness.name, NO_ADDRESSES, oldBusiness?.flowCfg, before));
    } else if (isMoved(pair)) {
      const oldLimit = brought.get(pair);
      const isFree = !vlanLimit || !allBusinesses.some((business) => business !== newBusiness && isIn(business, vlan));
      if (oldLimit && isFree && !isEdited)
        newLimits.set(vlan, { ...oldLimit, ...NO_ADDRESSES, comment: newBusiness.name });
    } else if (isLimited(oldBusiness) && isEdited) {
      newLimits.set(vlan, undefined);
    } else if (vlanLimit && vlanLimit.comment === oldBusiness?.name) {
      newLimits.set(vlan, { ...vlanLimit, comment: newBusiness.name });
    }
  }

  const ruleFor = (vlan: number): IpFlowPolicy[] => {
    const [rule, to, from] = [newLimits.get(vlan), nextSubnets.get(vlan), currentSubnets.get(vlan)];
    if (!rule || !to) return [];
    const stays = rule.ipStart && from && CompareTwoObj(from, to);
    return [stays ? rule : { ...rule, ipStart: to.ipStart, ipEnd: to.ipEnd }];
  };
  // The rules of a deleted VLAN go, or the next network with its addresses would get them. They stay if the same network
  // only has another number now.
  const isKept = ({ ipStart, netMask }: NetworkAddresses) =>
    [...nextSubnets.values()].some((subnet) => isRepeatIPAddress(subnet.ipStart, subnet.netMask, ipStart, netMask));
  const removedSubnets = [...currentSubnets].flatMap(([vlan, addresses]) =>
    nextSubnets.has(vlan) || isKept(addresses) ? [] : [addresses],
  );
  const keptSpeedLimits = removedSubnets.reduce(withoutLimits<IpFlowPolicy>, rules);
  const owners = new Map([...current].flatMap(([vlan, rule]) => (rule ? [[rule, vlan] as const] : [])));
  return [
    ...rules.flatMap((rule) => {
      const owner = owners.get(rule);
      return owner ? ruleFor(owner) : keptSpeedLimits.includes(rule) && !orphaned.has(rule) ? [rule] : [];
    }),
    ...[...newLimits.keys()].filter((vlan) => !current.get(vlan)).flatMap(ruleFor),
  ];
};

/** Without `to`, no network has the addresses any more. */
export type Move = [from: NetworkAddresses, to?: NetworkAddresses];

/**
 * Returns the networks that move to other addresses. A VLAN moves if its addresses change, or if all its businesses leave it for
 * a VLAN of their own. A business that joins others takes nothing along; neither does a deleted one.
 */
export const movesOf = ({ currentSubnets, nextSubnets, pairs, others }: LimitChange): Move[] => {
  const staying = [...others, ...pairs.flatMap((pair) => (pair.newBusiness && !isMoved(pair) ? pair.newBusiness : []))];
  const hasStaying = (vlan: number, besides?: Limited) =>
    vlan === 1 || staying.some((business) => business !== besides && isIn(business, vlan));
  return [...currentSubnets].flatMap(([vlan, oldSubnet]): Move[] => {
    const leaving = pairs.filter((pair) => pair.oldBusiness && isMoved(pair) && isIn(pair.oldBusiness, vlan));
    const isLeft = leaving.length > 0 && !hasStaying(vlan);
    const mover = leaving.find(
      ({ newBusiness }) => newBusiness && !hasStaying(canonicalVlan(newBusiness.vlan), newBusiness),
    )?.newBusiness;
    if (isLeft && !mover) return [[oldSubnet]];
    const newSubnet = nextSubnets.get(isLeft && mover ? canonicalVlan(mover.vlan) : vlan);
    return newSubnet && !CompareTwoObj(oldSubnet, newSubnet) ? [[oldSubnet, newSubnet]] : [];
  });
};
