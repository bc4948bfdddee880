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

type Managed = {
  ranges: ManagedRange[];
  /** Undefined if they could not be read. */
  pools?: Pool[];
  /** Only clients with a bound address are let in. Undefined if that could not be read. */
  isLimitNet?: boolean;
};

/** Returns the pool as far as the range describes it. */
const unknownPool = ({ vlan: vlanId, netSegment: gwIpAddr, mask = '255.255.255.0', sn }: IpSegment): Pool => ({
  ...{ name: '', desc: '--', gwIpAddr, mask, vlanId: Number(vlanId), sn },
  ...{ startIp: '', endIp: '', dns: undefined },
});

const withPool = (range: IpSegment, pools: Pool[]): ManagedRange => {
  const { vlan, netSegment, startIp, endIp } = range;
  const vlanPool = pools.find(({ vlanId, gwIpAddr }) => `${vlanId}` === `${vlan}` && gwIpAddr === netSegment);
  return { ...range, totalNum: ipToLong(endIp) - ipToLong(startIp) + 1, pool: vlanPool ?? unknownPool(range) };
};

export const readManaged = async (network: NetworkRecord): Promise<Managed> => {
  const sn = gatewaySnOf(network);
  const [vlans, segments, strict] = await Promise.all([
    callInTenant(network, () => getSmartSceneVlanInfo(network.nimboGroupId, true)),
    atCloud(network, () => getSmartSceneIpSegs(network)),
    sn ? callInTenant(network, () => getUnbindForbidNetStatus(sn)) : undefined,
  ]);
  const pools = vlans.success && vlans.data ? poolsToManage(vlans.data) : undefined;
  return {
    ranges: (segments.data ?? []).map((range) => withPool(range, pools ?? [])),
    pools,
    isLimitNet: strict?.success ? !!strict.data : undefined,
  };
};

export const usageOf = (ranges: Pick<ManagedRange, 'ipUsedCount' | 'totalNum'>[]) => {
  const used = ranges.reduce((sum, { ipUsedCount = 0 }) => sum + ipUsedCount, 0);
  const total = ranges.reduce((sum, { totalNum }) => sum + totalNum, 0);
  return { used, total, percent: numberText(total ? (used / total) * 100 : 0, 1) };
};
