import { cacuIpNum, cacuNetMask } from '#/core/helpers/ipv4';
import type { IpRange } from './SceneWorkConfig';

/** Returns the range with another mask. The number of addresses outside the pool stays the same. */
export const withMask = (range: IpRange, prefixLength: number): IpRange => {
  const netMask = cacuNetMask(prefixLength);
  const outsideCount = cacuIpNum(range.netMask) - Number.parseInt(range.ipNum, 10);
  const ipNum = Number.isNaN(outsideCount) ? range.ipNum : `${Math.max(cacuIpNum(netMask) - outsideCount, 1)}`;
  return { ...range, netMask, ipNum };
};
