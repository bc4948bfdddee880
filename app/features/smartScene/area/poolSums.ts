import { cacuIpNum, cacuStartEndIpNum, getEndIpAddr, getGateway, isValidIpAddress } from '#/core/helpers/ipv4';
import type { IpRange } from '#/model/scene/config/SceneWorkConfig';

// A pool lies somewhere in its subnet. What is left of the subnet, before and behind it, is free for fixed addresses.

/** How many addresses of the subnet are not given out. */
export const leftOut = ({ ipNum, netMask }: IpRange): number => Math.max(cacuIpNum(netMask) - Number(ipNum) - 1, 0);

const before = ({ ipaddr, netMask }: IpRange): number =>
  isValidIpAddress(ipaddr) ? cacuStartEndIpNum(getGateway(ipaddr, netMask), ipaddr) - 1 : 0;

const holding = (range: IpRange, count: number): IpRange => ({
  ...range,
  ipNum: `${cacuIpNum(range.netMask) - count - 1}`,
});

/** The pool begins elsewhere. It keeps its size as long as the subnet has room behind it. */
export const beginAt = (range: IpRange, ipaddr: string): IpRange => {
  const moved = { ...range, ipaddr };
  return isValidIpAddress(ipaddr) ? holding(moved, Math.max(leftOut(range), before(moved))) : moved;
};

/** So many addresses are left out. With fewer than lie before the pool it moves to the end of the subnet. */
export const leaveOut = (range: IpRange, count: number): IpRange => {
  const next = holding(range, count);
  if (count >= before(range)) return next;
  return { ...next, ipaddr: getEndIpAddr(range.ipaddr, range.netMask, Number(next.ipNum) - 1) };
};
