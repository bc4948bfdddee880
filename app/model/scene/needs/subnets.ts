import { getGateway, getMaxIpAddress, ipToLong, longToIp } from '#/core/helpers/ipv4';
import type { NetworkAddresses } from './limitRules';

export const firstAddressOf = ({ ipStart, netMask }: NetworkAddresses) => getGateway(ipStart, netMask);

export const isInSubnet = (ip: string, subnet: NetworkAddresses) =>
  getGateway(ip, subnet.netMask) === firstAddressOf(subnet);

/** Returns the address that has the same position in another subnet. If that is smaller, returns its last address. */
export const movedAddress = (ip: string, oldSubnet: NetworkAddresses, newSubnet: NetworkAddresses): string => {
  const position = ipToLong(ip) - ipToLong(firstAddressOf(oldSubnet));
  const lastAddress = getMaxIpAddress(newSubnet.ipStart, newSubnet.netMask);
  return longToIp(Math.min(ipToLong(firstAddressOf(newSubnet)) + position, ipToLong(lastAddress)));
};
