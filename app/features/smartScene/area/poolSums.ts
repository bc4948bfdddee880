import { cacuIpNum, cacuStartEndIpNum, getEndIpAddr, getGateway, isValidIpAddress } from '#/core/helpers/ipv4';
import type { IpRange } from '#/model/scene/config/SceneWorkConfig';

// A pool is a part of its subnet. The addresses before and after it are free for fixed addresses.

/** Returns how many addresses of the subnet are not given out. */
export const countExcluded = ({ ipNum, netMask }: IpRange): number =>
  Math.max(cacuIpNum(netMask) - Number(ipNum) - 1, 0);

/** Returns how many addresses of the subnet lie before the pool. */
const countBefore = ({ ipaddr, netMask }: IpRange): number =>
  isValidIpAddress(ipaddr) ? cacuStartEndIpNum(getGateway(ipaddr, netMask), ipaddr) - 1 : 0;

const withExcluded = (range: IpRange, count: number): IpRange => ({
  ...range,
  ipNum: `${cacuIpNum(range.netMask) - count - 1}`,
});

/** Moves the pool to another first address. It keeps its size if the subnet has room. */
export const moveTo = (range: IpRange, ipaddr: string): IpRange => {
  const movedRange = { ...range, ipaddr };
  if (!isValidIpAddress(ipaddr)) return movedRange;
  return withExcluded(movedRange, Math.max(countExcluded(range), countBefore(movedRange)));
};

/** Leaves this many addresses out of the pool. If more lie before it, the pool moves to the end of the subnet. */
export const excludeAddresses = (range: IpRange, count: number): IpRange => {
  const newRange = withExcluded(range, count);
  if (count >= countBefore(range)) return newRange;
  return { ...newRange, ipaddr: getEndIpAddr(range.ipaddr, range.netMask, Number(newRange.ipNum) - 1) };
};
