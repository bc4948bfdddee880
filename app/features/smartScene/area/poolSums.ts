import { cacuIpNum, cacuStartEndIpNum, getEndIpAddr, getGateway, isValidIpAddress } from '#/core/helpers/ipv4';
import type { IpRange } from '#/model/scene/config/SceneWorkConfig';

// A pool is a part of its subnet. The addresses before and after it are free for fixed addresses.

/** Returns how many addresses of the subnet are not given out. */
export const leftOut = ({ ipNum, netMask }: IpRange): number => Math.max(cacuIpNum(netMask) - Number(ipNum) - 1, 0);

const before = ({ ipaddr, netMask }: IpRange): number =>
  isValidIpAddress(ipaddr) ? cacuStartEndIpNum(getGateway(ipaddr, netMask), ipaddr) - 1 : 0;

const holding = (range: IpRange, count: number): IpRange => ({
  ...range,
  ipNum: `${cacuIpNum(range.netMask) - count - 1}`,
});

/** Moves the pool to another first address. It keeps its size if the subnet has room. */
export const beginAt = (range: IpRange, ipaddr: string): IpRange => {
  const moved = { ...range, ipaddr };
  return isValidIpAddress(ipaddr) ? holding(moved, Math.max(leftOut(range), before(moved))) : moved;
};

/** Leaves this many addresses out of the pool. If more lie before it, the pool moves to the end of the subnet. */
export const leaveOut = (range: IpRange, count: number): IpRange => {
  const nextRange = holding(range, count);
  if (count >= before(range)) return nextRange;
  return { ...nextRange, ipaddr: getEndIpAddr(range.ipaddr, range.netMask, Number(nextRange.ipNum) - 1) };
};
