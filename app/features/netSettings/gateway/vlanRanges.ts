import { useRead } from '#/core/useRead';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { readVlanPools } from '#/model/scene/smart/asking';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { lanOf } from '#/model/vpn/remoteAccess';
import type { LanEntry } from '#/services/device/wanLan';

/**
 * The ranges of the VLANs, as a gateway tells of its own. It doesn't know all: those that only a Wi-Fi uses, or that a switch
 * serves, the cloud tells.
 */
export const readVlanRanges = async (network: NetworkRecord): Promise<LanEntry[]> =>
  (await readVlanPools(network, true)).flatMap((pool) => {
    const { ipAddr: ipaddr, ipMask: netmask } = lanOf(pool);
    return ipaddr && !isDefaultVlan(Number(pool.vlanId)) ? [{ vlanid: `${pool.vlanId}`, ipaddr, netmask }] : [];
  });

/** None until the cloud has told. */
export const useVlanRanges = (network: NetworkRecord): LanEntry[] =>
  useRead(['vlanRanges', network.lnid], () => readVlanRanges(network)).data ?? [];
