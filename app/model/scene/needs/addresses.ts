import { cacuIpNum, getGateway, getMaxIpAddress, ipToLong, longToIp, poolRange } from '#/core/helpers/ipv4';
import type { VlanPool } from '#/services/cloud/smartScene';
import type { IpRange } from '../config/SceneWorkConfig';
import { sceneDns } from '../config/sceneDefaults';

// What the record of a VLAN says of its addresses, whoever writes it.

/** A VLAN keeps its DNS server. One that is the VLAN's interface itself moves with that. */
export const dnsFor = (dns: string | undefined, interfaceBefore?: string, interfaceNow?: string): string =>
  (dns && dns === interfaceBefore ? interfaceNow : dns) || sceneDns();

/** Returns how many addresses a range gives out: all that its subnet has if no number was entered. */
export const addressCountOf = ({ ipNum, netMask }: IpRange): number => Number(ipNum) || cacuIpNum(netMask) - 1;

/** A pool begins with the subnet. One that is there already keeps its start, as long as so many addresses fit behind it. */
export const poolOf = (range: IpRange): { first: string; last: string } => {
  const { ipaddr, netMask, first } = range;
  const count = addressCountOf(range);
  const [lowest, highest] = [getGateway(ipaddr, netMask), getMaxIpAddress(ipaddr, netMask)];
  const isThere = !!first && getGateway(first, netMask) === lowest;
  const latest = ipToLong(highest) - count + 1;
  const start = isThere ? longToIp(Math.max(ipToLong(lowest), Math.min(ipToLong(first), latest))) : lowest;
  return poolRange(start, netMask, count);
};

type Served = { address: string; netMask: string; first: string; last: string; dns: string; sn?: string };

/** Who gives addresses out has them in fields of his own. */
export const dhcpFields = (
  position: 'GW' | 'SW',
  { address, netMask, first, last, dns, sn }: Served,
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
