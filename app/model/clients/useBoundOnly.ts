import { useRead } from '#/core/useRead';
import { atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getUnbindForbidNetStatus } from '#/services/cloud/ipManagement';

/** Whether the gateway lets in only clients whose address is bound. Only the cloud tells. */
export const useBoundOnly = (network: NetworkRecord): boolean => {
  const sn = gatewaySnOf(network);
  const { data } = useRead(['boundOnly', network.lnid], async () => ({
    isOn: !!sn && !!(await atCloud(network, () => getUnbindForbidNetStatus(sn))).data,
  }));
  return !!data?.isOn;
};
