import { getGateway, getMaxIpAddress, ipToLong } from '#/core/helpers/ipv4';
import type { VlanPool } from '#/services/cloud/smartScene';
import type { IpFlowPolicy } from '#/services/cloud/smartSceneFlow';
import type { FlowCfg } from '../config/SceneWorkConfig';
import { INNER_VLAN } from '../config/sceneDefaults';

// Gateways limit addresses, not networks. Which rule is whose is told by the addresses alone: a network's may have changed since
// its limit was set, and names of Wi-Fis do, too.

export type Rule = { ipStart: string; ipEnd: string };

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
export const isWithin = ({ ipStart, ipEnd }: Rule, { ipStart: own, netMask }: NetworkAddresses) => {
  const subnet = getGateway(own, netMask);
  return !!subnet && [ipStart, ipEnd].every((ip) => getGateway(ip, netMask) === subnet);
};

/** The rule that limits a network as a whole. One for a few of its clients doesn't. */
export const limitOf = <R extends Rule>(rules: R[], network: NetworkAddresses): R | undefined => {
  const isWhole = (rule: R) =>
    (rule.ipStart === network.ipStart && rule.ipStart !== rule.ipEnd) || shared(rule, network) * 2 >= sizeOf(network);
  return rules
    .filter((rule) => isWithin(rule, network) && shared(rule, network) > 0 && isWhole(rule))
    .sort((a, b) => shared(b, network) - shared(a, network))[0];
};

/** The rules once a network has other addresses: its limit goes along. One for all that the network could give out stays so. */
export const withLimitMoved = <R extends Rule>(rules: R[], from: NetworkAddresses, to: NetworkAddresses): R[] => {
  const own = limitOf(rules, from);
  const isToEnd = own?.ipEnd === getMaxIpAddress(from.ipStart, from.netMask);
  const ipEnd = isToEnd ? getMaxIpAddress(to.ipStart, to.netMask) : to.ipEnd;
  return rules.map((rule) => (rule === own ? { ...rule, ipStart: to.ipStart, ipEnd } : rule));
};

/** The rules once a network is gone. Whoever gets its addresses next would have its limits, also those of single clients. */
export const withoutLimits = <R extends Rule>(rules: R[], network: NetworkAddresses): R[] =>
  rules.filter((rule) => !isWithin(rule, network));

const NO_LIMIT_KBPS = 1000000;
const NO_GUARANTEE_KBPS = 1;

/** 1 or less: not set. Forms know whole numbers only. */
export const megabits = (kilobits: number | null | undefined, otherwise: string) => {
  const rate = kilobits ?? 0;
  return rate > 1 ? `${Math.max(1, Math.trunc(rate / 1000))}` : otherwise;
};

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
    maxAllDownRate: rate('downRate', present?.maxAllDownRate, NO_LIMIT_KBPS),
    maxAllUpRate: rate('upRate', present?.maxAllUpRate, NO_LIMIT_KBPS),
    minAllDownRate: rate('downRateG', present?.minAllDownRate, NO_GUARANTEE_KBPS),
    minAllUpRate: rate('upRateG', present?.minAllUpRate, NO_GUARANTEE_KBPS),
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
export const canonicalVlan = (vlan: number | string) => (Number(vlan) === INNER_VLAN ? 1 : Number(vlan));

export const addressesIn = (vlans: VlanPool[]): Addresses =>
  new Map(
    vlans.flatMap((pool) => {
      const addresses = addressesOf(pool);
      return addresses.ipStart ? [[canonicalVlan(pool.vlanId), addresses]] : [];
    }),
  );
