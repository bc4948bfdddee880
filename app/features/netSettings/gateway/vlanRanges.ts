import { useRead } from '#/core/useRead';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { readVlanPools } from '#/model/scene/smart/asking';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { lanOf } from '#/model/vpn/remoteAccess';
import type { LanEntry } from '#/services/device/wanLan';

/**
 * Reads the ranges of all VLANs from the cloud. The gateway doesn't know those that only a Wi-Fi uses, or whose
 * addresses a switch gives out.
 */
export const readVlanRanges = async (network: NetworkRecord): Promise<LanEntry[]> =>
  (await readVlanPools(network, true)).flatMap((pool) => {
    const { ipAddr: ipaddr, ipMask: netmask } = lanOf(pool);
    return ipaddr && !isDefaultVlan(Number(pool.vlanId)) ? [{ vlanid: `${pool.vlanId}`, ipaddr, netmask }] : [];
  });

/** Empty until the cloud has answered. */
export const useVlanRanges = (network: NetworkRecord): LanEntry[] =>
  useRead(['vlanRanges', network.lnid], () => readVlanRanges(network)).data ?? [];
