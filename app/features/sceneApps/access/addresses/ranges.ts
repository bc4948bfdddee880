import { ipToLong } from '#/core/helpers/ipv4';
import { numberText } from '#/core/text/I18n';
import { poolsToManage } from '#/features/netDetail';
import { atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getSmartSceneIpSegs, getUnbindForbidNetStatus, type IpSegment } from '#/services/cloud/ipManagement';
import { getSmartSceneVlanInfo } from '#/services/cloud/smartScene';
import { callInTenant } from '#/services/cloud/tenants';

export type Pool = ReturnType<typeof poolsToManage>[number];

export type ManagedRange = IpSegment & { totalNum: number; pool: Pool };

type ManagedAddresses = {
  ranges: ManagedRange[];
  /** Undefined if they could not be read. */
  pools?: Pool[];
  /** Only clients with a bound address are let in. Undefined if that could not be read. */
  isLimitNet?: boolean;
};

/** Returns the pool as far as the range describes it. */
const unknownPool = ({ vlan: vlanId, netSegment: gwIpAddr, mask = '255.255.255.0', sn }: IpSegment): Pool => ({
  name: '',
  desc: '--',
  gwIpAddr,
  mask,
  vlanId: Number(vlanId),
  sn,
  startIp: '',
  endIp: '',
  dns: undefined,
});

/** Adds to a range its pool and how many addresses it has. */
const withPool = (range: IpSegment, pools: Pool[]): ManagedRange => {
  const { vlan, netSegment, startIp, endIp } = range;
  const vlanPool = pools.find(({ vlanId, gwIpAddr }) => `${vlanId}` === `${vlan}` && gwIpAddr === netSegment);
  return { ...range, totalNum: ipToLong(endIp) - ipToLong(startIp) + 1, pool: vlanPool ?? unknownPool(range) };
};

/** Reads the ranges that the user manages, the pools, and whether only clients with a bound address are let in. */
export const readManagedAddresses = async (network: NetworkRecord): Promise<ManagedAddresses> => {
  const gatewaySn = gatewaySnOf(network);
  const [vlanReply, rangeReply, limitReply] = await Promise.all([
    callInTenant(network, () => getSmartSceneVlanInfo(network.nimboGroupId, true)),
    atCloud(network, () => getSmartSceneIpSegs(network)),
    gatewaySn ? callInTenant(network, () => getUnbindForbidNetStatus(gatewaySn)) : undefined,
  ]);
  const pools = vlanReply.success && vlanReply.data ? poolsToManage(vlanReply.data) : undefined;
  return {
    ranges: (rangeReply.data ?? []).map((range) => withPool(range, pools ?? [])),
    pools,
    isLimitNet: limitReply?.success ? !!limitReply.data : undefined,
  };
};

export const usageOf = (ranges: Pick<ManagedRange, 'ipUsedCount' | 'totalNum'>[]) => {
  const used = ranges.reduce((sum, { ipUsedCount = 0 }) => sum + ipUsedCount, 0);
  const total = ranges.reduce((sum, { totalNum }) => sum + totalNum, 0);
  return { used, total, percent: numberText(total ? (used / total) * 100 : 0, 1) };
};
