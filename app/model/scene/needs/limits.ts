import { CompareTwoObj } from '#/core/helpers/data';
import { getGateway, ipToLong } from '#/core/helpers/ipv4';
import type { VlanPool } from '#/services/cloud/smartScene';
import type { IpFlowPolicy } from '#/services/cloud/smartSceneFlow';
import type { FlowCfg } from '../config/SceneWorkConfig';
import { INNER_VLAN } from '../config/sceneDefaults';

// Gateways limit addresses, not networks. Which rule is whose is told by the addresses alone: a network's may have changed since
// its limit was set, and names of Wi-Fis do, too.

type Rule = { ipStart: string; ipEnd: string };

/** The addresses that a network gives out, and the mask that it has. */
export type NetworkAddresses = Rule & {
  netMask: string;
  /** The gateway's own. */
  address?: string;
};

const sizeOf = ({ ipStart, ipEnd }: Rule) => ipToLong(ipEnd) - ipToLong(ipStart) + 1;

const shared = (one: Rule, other: Rule) =>
  Math.min(ipToLong(one.ipEnd), ipToLong(other.ipEnd)) - Math.max(ipToLong(one.ipStart), ipToLong(other.ipStart)) + 1;

/** One that reaches into other networks is none of this one's. */
const isWithin = ({ ipStart, ipEnd }: Rule, { ipStart: own, netMask }: NetworkAddresses) => {
  const subnet = getGateway(own, netMask);
  return !!subnet && [ipStart, ipEnd].every((ip) => getGateway(ip, netMask) === subnet);
};

/** The rule that limits a network as a whole. One for a few of its clients doesn't. */
export const limitOf = <R extends Rule>(rules: R[], network: NetworkAddresses): R | undefined => {
  const isWhole = (rule: R) => rule.ipStart === network.ipStart || shared(rule, network) * 2 >= sizeOf(network);
  return rules
    .filter((rule) => isWithin(rule, network) && shared(rule, network) > 0 && isWhole(rule))
    .sort((a, b) => shared(b, network) - shared(a, network))[0];
};

/** The rules once a network has other addresses: its limit goes along. */
export const withLimitMoved = <R extends Rule>(rules: R[], from: NetworkAddresses, { ipStart, ipEnd }: Rule): R[] => {
  const own = limitOf(rules, from);
  return rules.map((rule) => (rule === own ? { ...rule, ipStart, ipEnd } : rule));
};

/** The rules once a network is gone. Whoever gets its addresses next would have its limits, also those of single clients. */
export const withoutLimits = <R extends Rule>(rules: R[], network: NetworkAddresses): R[] =>
  rules.filter((rule) => !isWithin(rule, network));

/** In Kbps. */
const NO_LIMIT = 1000000;
const NO_GUARANTEE = 1;

/** 0 or nothing: not set. */
export const megabits = (kilobits: number | null | undefined, otherwise: string) =>
  `${Math.trunc((kilobits ?? 0) / 1000) || otherwise}`;

/** A rule as forms show it. `isLimiting`: switched off as a whole, nobody is limited, whatever the devices keep. */
export const flowOf = (rule: IpFlowPolicy | undefined, before: FlowCfg, isLimiting = true): FlowCfg =>
  rule
    ? {
        enable: rule.isEnable,
        isLimit: rule.isEnable && isLimiting,
        mode: rule.mode,
        downRateG: megabits(rule.minAllDownRate, before.downRateG),
        upRateG: megabits(rule.minAllUpRate, before.upRateG),
        downRate: megabits(rule.maxAllDownRate, before.downRate),
        upRate: megabits(rule.maxAllUpRate, before.upRate),
      }
    : { ...before, isLimit: false };

const kilobits = (megabits: string, otherwise: number) => Number.parseInt(megabits, 10) * 1000 || otherwise;

/** The rule that a form asks for. A rate that it shows as it was `before` stays as it is in `present`: forms have them rounded. */
export const limitRow = (
  flowCfg: FlowCfg,
  comment: string,
  { ipStart, ipEnd }: Rule,
  before?: FlowCfg,
  present?: IpFlowPolicy,
): IpFlowPolicy => {
  const rate = (name: 'downRate' | 'upRate' | 'downRateG' | 'upRateG', read: number | undefined, otherwise: number) =>
    read && before?.isLimit && before[name] === flowCfg[name] ? read : kilobits(flowCfg[name], otherwise);
  return {
    isEnable: flowCfg.isLimit,
    ipStart,
    ipEnd,
    mode: flowCfg.mode,
    comment,
    maxAllDownRate: rate('downRate', present?.maxAllDownRate, NO_LIMIT),
    maxAllUpRate: rate('upRate', present?.maxAllUpRate, NO_LIMIT),
    minAllDownRate: rate('downRateG', present?.minAllDownRate, NO_GUARANTEE),
    minAllUpRate: rate('upRateG', present?.minAllUpRate, NO_GUARANTEE),
    intf: 'br-allwan',
  };
};

/** By VLAN. One that gives out no addresses has none. */
export type Addresses = Map<number, NetworkAddresses>;

export const addressesOf = ({ gwSviMask, swSviMask, ...pool }: VlanPool): NetworkAddresses => ({
  address: pool.gwSviIpAddr || pool.swSviIpAddr,
  ipStart: pool.gwDhcpIpStart || pool.swDhcpIpStart || '',
  ipEnd: pool.gwDhcpIpEnd || pool.swDhcpIpEnd || '',
  netMask: gwSviMask || swSviMask || '255.255.255.0',
});

/** The default network goes by two numbers. */
const plain = (vlan: number | string) => (Number(vlan) === INNER_VLAN ? 1 : Number(vlan));

export const addressesIn = (vlans: VlanPool[]): Addresses =>
  new Map(
    vlans.flatMap((pool) => {
      const addresses = addressesOf(pool);
      return addresses.ipStart ? [[plain(pool.vlanId), addresses]] : [];
    }),
  );

/** A Wi-Fi or a network of cables in its VLAN, with the limit that its form shows, if it shows any. */
export type Limited = { name: string; vlan: number | string; flowCfg?: FlowCfg };

const isLimited = (one?: Limited) => !!one?.flowCfg?.isLimit && one.flowCfg.enable;

export type LimitChange = {
  /** The addresses that VLANs have, and those that they are to have. One that goes has none there. */
  now: Addresses;
  next: Addresses;
  /** Who is changed, comes or goes. */
  pairs: { was?: Limited; is?: Limited }[];
  /** All others. */
  others: Limited[];
};

/**
 * The rules after a change. What limits a VLAN holds for all in it. It belongs to whom it was set for: it goes along to other
 * addresses and to another VLAN, and ends with him, unless others stay who have had it with him.
 */
export const limitsAfter = (rules: IpFlowPolicy[], { now, next, pairs, others }: LimitChange): IpFlowPolicy[] => {
  const present = new Map([...now].map(([vlan, addresses]) => [vlan, limitOf(rules, addresses)]));
  const wanted = new Map(present);
  const owners = new Map([...present].flatMap(([vlan, rule]) => (rule ? [[rule, vlan] as const] : [])));
  const staying = [...others, ...pairs.flatMap(({ is }) => is ?? [])];
  const othersIn = (vlan: number, self?: Limited) => staying.filter((one) => one !== self && plain(one.vlan) === vlan);

  /** His by their name, at addresses that his network no longer has: another tool has changed them. */
  const astrayOf = ({ name, vlan }: Limited) =>
    rules.filter((rule) => {
      const isOthers = [...now].some(([one, addresses]) => one !== plain(vlan) && isWithin(rule, addresses));
      return rule.comment === name && !owners.has(rule) && !isOthers;
    });
  const ended = new Set<IpFlowPolicy>();

  // Who wants a limit has the last word.
  const inOrder = [...pairs].sort((one, other) => Number(isLimited(one.is)) - Number(isLimited(other.is)));
  for (const { was, is } of inOrder) {
    const [from, to] = [was && plain(was.vlan), is && plain(is.vlan)];
    const isMoved = from !== to;
    // Whose form shows no limit has none that comes back with another VLAN.
    const astray = was && isMoved && !(is && was.flowCfg) ? astrayOf(was) : [];
    for (const rule of astray) ended.add(rule);
    const own = (from && present.get(from)) || astray[0];
    const [heir] = from ? othersIn(from, is) : [];
    const isHis = !!own && (own.comment === was?.name || (!heir && from !== 1));
    if (from && isMoved && isHis) wanted.set(from, heir && { ...own, comment: heir.name });
    if (!is || !to) continue;
    const there = wanted.get(to);
    const isEdited = !!is.flowCfg && !CompareTwoObj(is.flowCfg, was?.flowCfg ?? {});
    if (isLimited(is) && (isMoved || isEdited)) {
      wanted.set(to, limitRow(is.flowCfg as FlowCfg, is.name, { ipStart: '', ipEnd: '' }, was?.flowCfg, own));
    } else if (isMoved) {
      const isFree = !there || !othersIn(to, is).length;
      if (isHis && isFree && !isEdited) wanted.set(to, { ...own, comment: is.name });
    } else if (isLimited(was) && isEdited) {
      wanted.set(to, undefined);
    } else if (there?.comment === was?.name) {
      wanted.set(to, there && { ...there, comment: is.name });
    }
  }

  const ruleFor = (vlan: number): IpFlowPolicy[] => {
    const [rule, to, from] = [wanted.get(vlan), next.get(vlan), now.get(vlan)];
    if (!rule || !to) return [];
    const stays = rule.ipStart === present.get(vlan)?.ipStart && from && CompareTwoObj(from, to);
    return [stays ? rule : { ...rule, ipStart: to.ipStart, ipEnd: to.ipEnd }];
  };
  const left = [...now].flatMap(([vlan, addresses]) => (next.has(vlan) ? [] : [addresses]));
  const kept = left.reduce(withoutLimits<IpFlowPolicy>, rules);
  return [
    ...rules.flatMap((rule) => {
      const owner = owners.get(rule);
      return owner ? ruleFor(owner) : kept.includes(rule) && !ended.has(rule) ? [rule] : [];
    }),
    ...[...wanted.keys()].filter((vlan) => !present.get(vlan)).flatMap(ruleFor),
  ];
};

/** From which addresses to which networks move: a VLAN that gets other ones, or a business whose VLAN goes when it leaves that. */
export const movesOf = ({ now, next, pairs }: Pick<LimitChange, 'now' | 'next' | 'pairs'>) => {
  const gone = pairs.flatMap(({ was, is }) => (was && is && !next.has(plain(was.vlan)) ? [[was.vlan, is.vlan]] : []));
  const ways = [...[...now.keys()].map((vlan) => [vlan, vlan]), ...gone.map((way) => way.map(plain))];
  return ways.flatMap(([from = 0, to = 0]): [NetworkAddresses, NetworkAddresses][] => {
    const [was, is] = [now.get(from), next.get(to)];
    return was && is && !CompareTwoObj(was, is) ? [[was, is]] : [];
  });
};
