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

/** What is to hold in a VLAN gets its addresses in the end. */
const NO_ADDRESSES: Rule = { ipStart: '', ipEnd: '' };

const isLimited = (one?: Limited) => !!one?.flowCfg?.isLimit && one.flowCfg.enable;

export type LimitChange = {
  /** The addresses that VLANs have, and those that they are to have. One that goes has none there. */
  now: Addresses;
  next: Addresses;
  /** Who is changed, comes or goes. */
  pairs: Pair[];
  /** All others. */
  others: Limited[];
};

const isIn = (one: Limited, vlan: number) => canonicalVlan(one.vlan) === vlan;
const isMoved = ({ was, is }: Pair) => !was || !is || canonicalVlan(was.vlan) !== canonicalVlan(is.vlan);

/**
 * Whether a rule was set for `one`, who is in a VLAN with `others`. The plan of all networks gives it the name of the business, which
 * its Wi-Fi need not have: then it is that of the Wi-Fi that was there first.
 */
const isFor = ({ comment }: IpFlowPolicy, one: Limited, others: Limited[]) => {
  if (comment === one.name) return true;
  if (!one.wlanId || (canonicalVlan(one.vlan) === 1 && !isStoredText('sceneConfig.mainWifi', comment))) return false;
  const { wlanId } = one;
  return others.every((other) => other.name !== comment && wlanId < (other.wlanId ?? Number.POSITIVE_INFINITY));
};

/**
 * The rules of VLANs once some have left, and what those take along. A limit belongs to whom it was set for. A Wi-Fi that stays and has
 * had it with him keeps it, under its name. No form shows a network of cables that it is limited.
 */
const leaving = (rules: IpFlowPolicy[], present: Held, { now, pairs, others }: LimitChange) => {
  const left = new Map(present);
  const brought = new Map<Pair, IpFlowPolicy>();
  const orphaned = new Set<IpFlowPolicy>();
  const held = [...present.values()];
  const staying = [...others, ...pairs.flatMap((pair) => (pair.is && !isMoved(pair) ? pair.is : []))];
  /** His by their name, at addresses that his network no longer has: another tool has changed them. */
  const findOrphaned = ({ name, vlan }: Limited) =>
    rules.filter((rule) => {
      const isOthers = [...now].some(([one, addresses]) => one !== canonicalVlan(vlan) && isWithin(rule, addresses));
      return rule.comment === name && !held.includes(rule) && !isOthers;
    });
  for (const pair of pairs) {
    const { was, is } = pair;
    if (!was || !isMoved(pair)) continue;
    const from = canonicalVlan(was.vlan);
    // Whose form shows no limit has none that comes back with another VLAN.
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
 * The rules after a change. What limits a VLAN holds for all in it: it goes along to other addresses, and whoever comes with a limit
 * sets it for the others, too.
 */
export const limitsAfter = (rules: IpFlowPolicy[], change: LimitChange): IpFlowPolicy[] => {
  const { now, next, pairs, others } = change;
  const present: Held = new Map([...now].map(([vlan, addresses]) => [vlan, limitOf(rules, addresses)]));
  const { left: wanted, brought, orphaned } = leaving(rules, present, change);
  const all = [...others, ...pairs.flatMap(({ is }) => is ?? [])];

  // Who wants a limit has the last word.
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
  // Whoever gets the addresses of one that goes would have its limits, unless they are the same network under another number.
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

/** Without the latter, nobody has them any more. */
export type Move = [from: NetworkAddresses, to?: NetworkAddresses];

/**
 * From which addresses to which networks move: a VLAN that gets other ones, or one whose businesses all leave it for another. Who joins
 * others takes nothing along, and neither does who is deleted.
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
