import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getWanPortConfig } from '#/services/cloud/gateway';
import { callInTenant } from '#/services/cloud/tenants';

export type WanVlan = { vlanId: number; tag?: unknown };

/** The VLANs of the gateway's Internet lines; none when it doesn't tell. */
export const readWanVlans = async (network: NetworkRecord): Promise<WanVlan[]> => {
  const sn = gatewaySnOf(network);
  if (!sn) return [];
  const { data } = await callInTenant(network, () => getWanPortConfig(sn));
  return (Array.isArray(data) ? data : []).flatMap(({ vlanid, tag }) =>
    vlanid ? [{ vlanId: Number(vlanid), tag }] : [],
  );
};
