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

type Pair = { was?: Limited; is?: Limited };

/** The rule that holds in each VLAN. */
type Held = Map<number, IpFlowPolicy | undefined>;

/** `ruleFor` fills in the addresses. */
const NO_ADDRESSES: Rule = { ipStart: '', ipEnd: '' };

const isLimited = (one?: Limited) => !!one?.flowCfg?.isLimit && one.flowCfg.enable;

export type LimitChange = {
  /** The addresses of the VLANs before the change. */
  now: Addresses;
  /** The same after it, without deleted VLANs. */
  next: Addresses;
  /** The businesses that are changed, added or deleted. */
  pairs: Pair[];
  others: Limited[];
};

const isIn = (one: Limited, vlan: number) => canonicalVlan(one.vlan) === vlan;
const isMoved = ({ was, is }: Pair) => !was || !is || canonicalVlan(was.vlan) !== canonicalVlan(is.vlan);

/**
 * Returns whether a rule was set for `one`, not for one of the `others` in its VLAN. "Set up all networks at once" names rules
 * after the business, whose Wi-Fi may have another name. Such a rule belongs to the first Wi-Fi of the VLAN.
 */
const isFor = ({ comment }: IpFlowPolicy, one: Limited, others: Limited[]) => {
  if (comment === one.name) return true;
  if (!one.wlanId || (canonicalVlan(one.vlan) === 1 && !isStoredText('sceneConfig.mainWifi', comment))) return false;
  const { wlanId } = one;
  return others.every((other) => other.name !== comment && wlanId < (other.wlanId ?? Number.POSITIVE_INFINITY));
};

/**
 * Works out which speed limits stay when businesses leave their VLANs, and which move along. A limit moves with the business it
 * was set for. A Wi-Fi that stays keeps a copy under its own name; a wired network doesn't, because its form couldn't show it.
 */
const limitsAfterLeaving = (rules: IpFlowPolicy[], present: Held, { now, pairs, others }: LimitChange) => {
  const left = new Map(present);
  const brought = new Map<Pair, IpFlowPolicy>();
  const orphaned = new Set<IpFlowPolicy>();
  const held = [...present.values()];
  const staying = [...others, ...pairs.flatMap((pair) => (pair.is && !isMoved(pair) ? pair.is : []))];
  /**
   * Finds the rules with the business's name at addresses that its network no longer has, because another tool has changed them.
   */
  const findOrphaned = ({ name, vlan }: Limited) =>
    rules.filter((rule) => {
      const isOthers = [...now].some(([one, addresses]) => one !== canonicalVlan(vlan) && isWithin(rule, addresses));
      return rule.comment === name && !held.includes(rule) && !isOthers;
    });
  for (const pair of pairs) {
    const { was, is } = pair;
    if (!was || !isMoved(pair)) continue;
    const from = canonicalVlan(was.vlan);
    // The form has shown that this business has no limit, so an orphaned one must not come back in the new VLAN.
    const lost = is && was.flowCfg ? [] : findOrphaned(was);
    for (const rule of lost) orphaned.add(rule);
    const own = present.get(from) ?? lost[0];
    const remaining = staying.filter((one) => isIn(one, from));
    const successor = remaining.find(({ isWired }) => !isWired);
    if (!own || ((remaining.length || from === 1) && !isFor(own, was, remaining))) continue;
    left.set(from, successor && { ...own, comment: successor.name });
    brought.set(pair, own);
  }
  return { left, brought, orphaned };
};

/**
 * Returns the rules after a change. A VLAN has one limit for all businesses in it. The limit follows the VLAN to other addresses.
 * A business that joins with a limit sets it for the others, too.
 */
export const limitsAfter = (rules: IpFlowPolicy[], change: LimitChange): IpFlowPolicy[] => {
  const { now, next, pairs, others } = change;
  const present: Held = new Map([...now].map(([vlan, addresses]) => [vlan, limitOf(rules, addresses)]));
  const { left: wanted, brought, orphaned } = limitsAfterLeaving(rules, present, change);
  const all = [...others, ...pairs.flatMap(({ is }) => is ?? [])];

  // Businesses with a limit come last, so that theirs applies.
  const inOrder = [...pairs].sort((one, other) => Number(isLimited(one.is)) - Number(isLimited(other.is)));
  for (const pair of inOrder) {
    const { was, is } = pair;
    if (!is) continue;
    const vlan = canonicalVlan(is.vlan);
    const there = wanted.get(vlan);
    const isEdited = !!is.flowCfg && !CompareTwoObj(is.flowCfg, was?.flowCfg ?? {});
    if (is.flowCfg && isLimited(is) && (isMoved(pair) || isEdited)) {
      const before = was && present.get(canonicalVlan(was.vlan));
      wanted.set(vlan, limitRow(is.flowCfg, is.name, NO_ADDRESSES, was?.flowCfg, before));
    } else if (isMoved(pair)) {
      const own = brought.get(pair);
      const isFree = !there || !all.some((one) => one !== is && isIn(one, vlan));
      if (own && isFree && !isEdited) wanted.set(vlan, { ...own, ...NO_ADDRESSES, comment: is.name });
    } else if (isLimited(was) && isEdited) {
      wanted.set(vlan, undefined);
    } else if (there && there.comment === was?.name) {
      wanted.set(vlan, { ...there, comment: is.name });
    }
  }

  const ruleFor = (vlan: number): IpFlowPolicy[] => {
    const [rule, to, from] = [wanted.get(vlan), next.get(vlan), now.get(vlan)];
    if (!rule || !to) return [];
    const stays = rule.ipStart && from && CompareTwoObj(from, to);
    return [stays ? rule : { ...rule, ipStart: to.ipStart, ipEnd: to.ipEnd }];
  };
  // The rules of a deleted VLAN go, or the next network with its addresses would get them. They stay if the same network
  // only has another number now.
  const isKept = ({ ipStart, netMask }: NetworkAddresses) =>
    [...next.values()].some((one) => isRepeatIPAddress(one.ipStart, one.netMask, ipStart, netMask));
  const gone = [...now].flatMap(([vlan, addresses]) => (next.has(vlan) || isKept(addresses) ? [] : [addresses]));
  const kept = gone.reduce(withoutLimits<IpFlowPolicy>, rules);
  const owners = new Map([...present].flatMap(([vlan, rule]) => (rule ? [[rule, vlan] as const] : [])));
  return [
    ...rules.flatMap((rule) => {
      const owner = owners.get(rule);
      return owner ? ruleFor(owner) : kept.includes(rule) && !orphaned.has(rule) ? [rule] : [];
    }),
    ...[...wanted.keys()].filter((vlan) => !present.get(vlan)).flatMap(ruleFor),
  ];
};

/** Without `to`, no network has the addresses any more. */
export type Move = [from: NetworkAddresses, to?: NetworkAddresses];

/**
 * Returns the networks that move to other addresses. A VLAN moves if its addresses change, or if all its businesses leave it for
 * a VLAN of their own. A business that joins others takes nothing along; neither does a deleted one.
 */
export const movesOf = ({ now, next, pairs, others }: LimitChange): Move[] => {
  const staying = [...others, ...pairs.flatMap((pair) => (pair.is && !isMoved(pair) ? pair.is : []))];
  const hasStaying = (vlan: number, besides?: Limited) =>
    vlan === 1 || staying.some((one) => one !== besides && isIn(one, vlan));
  return [...now].flatMap(([vlan, was]): Move[] => {
    const leaving = pairs.filter((pair) => pair.was && isMoved(pair) && isIn(pair.was, vlan));
    const isLeft = leaving.length > 0 && !hasStaying(vlan);
    const mover = leaving.find(({ is }) => is && !hasStaying(canonicalVlan(is.vlan), is))?.is;
    if (isLeft && !mover) return [[was]];
    const is = next.get(isLeft && mover ? canonicalVlan(mover.vlan) : vlan);
    return is && !CompareTwoObj(was, is) ? [[was, is]] : [];
  });
};
