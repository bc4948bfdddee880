import { getGateway, getMaxIpAddress, ipToLong } from '#/core/helpers/ipv4';
import type { VlanPool } from '#/services/cloud/smartScene';
import type { IpFlowPolicy } from '#/services/cloud/smartSceneFlow';
import type { FlowCfg } from '../config/SceneWorkConfig';
import { INNER_VLAN } from '../config/sceneDefaults';

// Gateways limit addresses, not networks. A rule belongs to the network whose addresses it covers: names of Wi-Fis may have
// changed since it was set, and so may the exact range.

export type Rule = { ipStart: string; ipEnd: string };

/** The addresses that a network gives out, with its mask. */
export type NetworkAddresses = Rule & {
  netMask: string;
  /** The gateway's own address in the network. */
  address?: string;
};

const sizeOf = ({ ipStart, ipEnd }: Rule) => ipToLong(ipEnd) - ipToLong(ipStart) + 1;

const shared = (one: Rule, other: Rule) =>
  Math.min(ipToLong(one.ipEnd), ipToLong(other.ipEnd)) - Math.max(ipToLong(one.ipStart), ipToLong(other.ipStart)) + 1;

/** Whether a rule stays within the network. One that reaches into other networks doesn't belong to it. */
export const isWithin = ({ ipStart, ipEnd }: Rule, { ipStart: subnetStart, netMask }: NetworkAddresses) => {
  const subnet = getGateway(subnetStart, netMask);
  return !!subnet && [ipStart, ipEnd].every((ip) => getGateway(ip, netMask) === subnet);
};

/** Returns the rule that limits a network as a whole, not only a few of its clients. */
export const limitOf = <R extends Rule>(rules: R[], network: NetworkAddresses): R | undefined => {
  const isWhole = (rule: R) =>
    (rule.ipStart === network.ipStart && rule.ipStart !== rule.ipEnd) || shared(rule, network) * 2 >= sizeOf(network);
  return rules
    .filter((rule) => isWithin(rule, network) && shared(rule, network) > 0 && isWhole(rule))
    .sort((a, b) => shared(b, network) - shared(a, network))[0];
};

/** Moves the limit of a network to its new addresses. If it reached to the end of the subnet, it does so there, too. */
export const withLimitMoved = <R extends Rule>(rules: R[], from: NetworkAddresses, to: NetworkAddresses): R[] => {
  const movedLimit = limitOf(rules, from);
  const isToEnd = movedLimit?.ipEnd === getMaxIpAddress(from.ipStart, from.netMask);
  const ipEnd = isToEnd ? getMaxIpAddress(to.ipStart, to.netMask) : to.ipEnd;
  return rules.map((rule): R => (rule === movedLimit ? { ...rule, ipStart: to.ipStart, ipEnd } : rule));
};

/**
 * Removes the rules of a deleted network, also those for single clients. Otherwise the next network with its
 * addresses would get them.
 */
export const withoutLimits = <R extends Rule>(rules: R[], network: NetworkAddresses): R[] =>
  rules.filter((rule) => !isWithin(rule, network));

const NO_LIMIT_KBPS = 1000000;
const NO_GUARANTEE_KBPS = 1;

/** Converts a rate for forms, which show whole numbers. 1 or less means that none is set. */
export const megabits = (kilobits: number | null | undefined, otherwise: string) => {
  const rate = kilobits ?? 0;
  return rate > 1 ? `${Math.max(1, Math.trunc(rate / 1000))}` : otherwise;
};

/** Converts a rule for forms. `isLimiting`: false if limits are switched off as a whole; the devices keep their rules then. */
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

/**
 * Converts a form to a rule. A rate that the user hasn't changed since `before` is taken from `currentSpeedLimit`, because forms round it.
 */
export const limitRow = (
  flowCfg: FlowCfg,
  comment: string,
  { ipStart, ipEnd }: Rule,
  before?: FlowCfg,
  currentSpeedLimit?: IpFlowPolicy,
): IpFlowPolicy => {
  const rate = (name: 'downRate' | 'upRate' | 'downRateG' | 'upRateG', read: number | undefined, otherwise: number) =>
    read && before?.isLimit && before[name] === flowCfg[name] ? read : kilobits(flowCfg[name], otherwise);
  return {
    isEnable: flowCfg.isLimit,
    ipStart,
    ipEnd,
    mode: flowCfg.mode,
    comment,
    maxAllDownRate: rate('downRate', currentSpeedLimit?.maxAllDownRate, NO_LIMIT_KBPS),
    maxAllUpRate: rate('upRate', currentSpeedLimit?.maxAllUpRate, NO_LIMIT_KBPS),
    minAllDownRate: rate('downRateG', currentSpeedLimit?.minAllDownRate, NO_GUARANTEE_KBPS),
    minAllUpRate: rate('upRateG', currentSpeedLimit?.minAllUpRate, NO_GUARANTEE_KBPS),
    intf: 'br-allwan',
  };
};

/** By VLAN, without VLANs that give out no addresses. */
export type Addresses = Map<number, NetworkAddresses>;

export const addressesOf = ({ gwSviMask, swSviMask, ...pool }: VlanPool): NetworkAddresses => ({
  address: pool.gwSviIpAddr || pool.swSviIpAddr,
  ipStart: pool.gwDhcpIpStart || pool.swDhcpIpStart || '',
  ipEnd: pool.gwDhcpIpEnd || pool.swDhcpIpEnd || '',
  netMask: gwSviMask || swSviMask || '255.255.255.0',
});

/** Returns 1 for both numbers of the default VLAN. */
export const canonicalVlan = (vlan: number | string) => (Number(vlan) === INNER_VLAN ? 1 : Number(vlan));

export const addressesIn = (vlans: VlanPool[]): Addresses =>
  new Map(
    vlans.flatMap((pool) => {
      const addresses = addressesOf(pool);
      return addresses.ipStart ? [[canonicalVlan(pool.vlanId), addresses]] : [];
    }),
  );
