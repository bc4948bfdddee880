import { getGateway, getMaxIpAddress, ipToLong } from '#/core/helpers/ipv4';
import type { VlanPool } from '#/services/cloud/smartScene';
import type { IpFlowPolicy } from '#/services/cloud/smartSceneFlow';
import type { FlowCfg } from '../config/SceneWorkConfig';
import { INNER_VLAN } from '../config/sceneDefaults';

// Gateways limit addresses, not networks. A rule belongs to the network whose addresses it covers: names of Wi-Fis may
// have changed since it was set, and so may the exact range.

export type Rule = { ipStart: string; ipEnd: string };

/** The addresses that a network gives out, with its mask. */
export type NetworkAddresses = Rule & {
  netMask: string;
  /** The gateway's own address in the network. */
  address?: string;
};

const sizeOf = ({ ipStart, ipEnd }: Rule) => ipToLong(ipEnd) - ipToLong(ipStart) + 1;

/** Returns how many addresses two ranges share. */
const sharedSizeOf = (range: Rule, otherRange: Rule) =>
  Math.min(ipToLong(range.ipEnd), ipToLong(otherRange.ipEnd)) -
  Math.max(ipToLong(range.ipStart), ipToLong(otherRange.ipStart)) +
  1;

/** Whether a rule stays within the network. One that reaches into other networks doesn't belong to it. */
export const isWithin = ({ ipStart, ipEnd }: Rule, network: NetworkAddresses) => {
  const { netMask } = network;
  const subnet = getGateway(network.ipStart, netMask);
  return !!subnet && [ipStart, ipEnd].every((ip) => getGateway(ip, netMask) === subnet);
};

/** Returns the rule that limits a network as a whole, not only a few of its clients. */
export const limitOf = <R extends Rule>(rules: R[], network: NetworkAddresses): R | undefined => {
  const isForAll = (rule: R) => {
    const startsWithNetwork = rule.ipStart === network.ipStart && rule.ipStart !== rule.ipEnd;
    return startsWithNetwork || sharedSizeOf(rule, network) * 2 >= sizeOf(network);
  };
  const [largestRule] = rules
    .filter((rule) => isWithin(rule, network) && sharedSizeOf(rule, network) > 0 && isForAll(rule))
    .sort((rule, otherRule) => sharedSizeOf(otherRule, network) - sharedSizeOf(rule, network));
  return largestRule;
};

/** Moves the limit of a network to its new addresses. If it reached to the end of the subnet, it does so there, too. */
export const withLimitMoved = <R extends Rule>(
  rules: R[],
  oldSubnet: NetworkAddresses,
  newSubnet: NetworkAddresses,
): R[] => {
  const limit = limitOf(rules, oldSubnet);
  const isToEnd = limit?.ipEnd === getMaxIpAddress(oldSubnet.ipStart, oldSubnet.netMask);
  const ipEnd = isToEnd ? getMaxIpAddress(newSubnet.ipStart, newSubnet.netMask) : newSubnet.ipEnd;
  return rules.map((rule): R => (rule === limit ? { ...rule, ipStart: newSubnet.ipStart, ipEnd } : rule));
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
export const megabitsOf = (kilobits: number | null | undefined, otherwise: string) => {
  const rate = kilobits ?? 0;
  return rate > 1 ? `${Math.max(1, Math.trunc(rate / 1000))}` : otherwise;
};

/**
 * Converts the limit of a VLAN for the form of a business. `isLimiting`: false if limits are switched off as a whole;
 * the devices keep their rules then. `defaults`: what the form shows otherwise.
 */
export const flowCfgOf = (rule: IpFlowPolicy | undefined, defaults: FlowCfg, isLimiting = true): FlowCfg => {
  if (!rule) return { ...defaults, isLimit: false };
  return {
    enable: rule.isEnable,
    isLimit: rule.isEnable && isLimiting,
    mode: rule.mode,
    downRateG: megabitsOf(rule.minAllDownRate, defaults.downRateG),
    upRateG: megabitsOf(rule.minAllUpRate, defaults.upRateG),
    downRate: megabitsOf(rule.maxAllDownRate, defaults.downRate),
    upRate: megabitsOf(rule.maxAllUpRate, defaults.upRate),
  };
};

/**
 * Converts the speed limit that the user set in a form to the rule that the gateway takes, for the addresses in the
 * third parameter. A rate that he hasn't changed since `before` is taken from `currentRule`, because forms round it.
 */
export const limitRuleOf = (
  flowCfg: FlowCfg,
  comment: string,
  { ipStart, ipEnd }: Rule,
  before?: FlowCfg,
  currentRule?: IpFlowPolicy,
): IpFlowPolicy => {
  const rateOf = (
    field: 'downRate' | 'upRate' | 'downRateG' | 'upRateG',
    currentRate: number | undefined,
    otherwise: number,
  ) => {
    const isUnchanged = before?.isLimit && before[field] === flowCfg[field];
    if (currentRate && isUnchanged) return currentRate;
    return Number.parseInt(flowCfg[field], 10) * 1000 || otherwise;
  };
  return {
    isEnable: flowCfg.isLimit,
    ipStart,
    ipEnd,
    mode: flowCfg.mode,
    comment,
    maxAllDownRate: rateOf('downRate', currentRule?.maxAllDownRate, NO_LIMIT_KBPS),
    maxAllUpRate: rateOf('upRate', currentRule?.maxAllUpRate, NO_LIMIT_KBPS),
    minAllDownRate: rateOf('downRateG', currentRule?.minAllDownRate, NO_GUARANTEE_KBPS),
    minAllUpRate: rateOf('upRateG', currentRule?.minAllUpRate, NO_GUARANTEE_KBPS),
    intf: 'br-allwan',
  };
};

/** The addresses of each VLAN, by its number. VLANs that give out no addresses are missing. */
export type Addresses = Map<number, NetworkAddresses>;

export const addressesOf = ({ gwSviMask, swSviMask, ...pool }: VlanPool): NetworkAddresses => ({
  address: pool.gwSviIpAddr || pool.swSviIpAddr,
  ipStart: pool.gwDhcpIpStart || pool.swDhcpIpStart || '',
  ipEnd: pool.gwDhcpIpEnd || pool.swDhcpIpEnd || '',
  netMask: gwSviMask || swSviMask || '255.255.255.0',
});

/** Returns 1 for both numbers of the default VLAN. */
export const canonicalVlan = (vlan: number | string) => (Number(vlan) === INNER_VLAN ? 1 : Number(vlan));

export const addressesIn = (vlans: VlanPool[]): Addresses => {
  const subnets: Addresses = new Map();
  for (const vlan of vlans) {
    const subnet = addressesOf(vlan);
    if (subnet.ipStart) subnets.set(canonicalVlan(vlan.vlanId), subnet);
  }
  return subnets;
};
