import { cacuIpNum, getGateway, getMaxIpAddress, ipToLong, longToIp, poolRange } from '#/core/helpers/ipv4';
import type { VlanPool } from '#/services/cloud/smartScene';
import type { IpRange } from '../config/SceneWorkConfig';
import { sceneDns } from '../config/sceneDefaults';

// Works out the addresses in the record of a VLAN.

/**
 * Returns the DNS server of a VLAN. It stays the same, unless it is the VLAN's interface and that gets a new address.
 */
export const dnsFor = (dns: string | undefined, interfaceBefore?: string, interfaceNow?: string): string =>
  (dns && dns === interfaceBefore ? interfaceNow : dns) || sceneDns();

/** Returns how many addresses a range gives out: all that its subnet has if no number was entered. */
export const addressCountOf = ({ ipNum, netMask }: IpRange): number => Number(ipNum) || cacuIpNum(netMask) - 1;

/**
 * Returns the first and the last address of a pool. A new one begins with its subnet. An existing one keeps its start,
 * unless too few addresses are left behind it.
 */
export const poolOf = (range: IpRange): { first: string; last: string } => {
  const { ipaddr, netMask, first: currentStart } = range;
  const count = addressCountOf(range);
  const lowestAddress = getGateway(ipaddr, netMask);
  const isInSubnet = !!currentStart && getGateway(currentStart, netMask) === lowestAddress;
  if (!isInSubnet) return poolRange(lowestAddress, netMask, count);
  const latestStart = ipToLong(getMaxIpAddress(ipaddr, netMask)) - count + 1;
  const start = Math.max(ipToLong(lowestAddress), Math.min(ipToLong(currentStart), latestStart));
  return poolRange(longToIp(start), netMask, count);
};

type GivenAddresses = { address: string; netMask: string; first: string; last: string; dns: string; sn?: string };

/**
 * Returns the fields of a VLAN's record that say which addresses it has and which device gives them out. The record
 * names them differently for the gateway ("GW") and for a switch ("SW").
 */
export const dhcpFieldsFor = (
  position: 'GW' | 'SW',
  { address, netMask, first, last, dns, sn }: GivenAddresses,
): Partial<VlanPool> =>
  position === 'SW'
    ? {
        swSviIpAddr: address,
        swSviMask: netMask,
        swDhcpIpStart: first,
        swDhcpIpEnd: last,
        swDns: dns,
        swDhcpPoolSn: sn,
      }
    : {
        gwSviIpAddr: address,
        gwSviMask: netMask,
        gwDhcpIpStart: first,
        gwDhcpIpEnd: last,
        gwDns: dns,
        gwDhcpPoolSn: sn,
      };
