import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { getSwitchPorts } from '../../blocks/portMapApi';
import { fetchCCTVData } from './cameraPorts';

/** A switch's ports as the cloud last collected them, and those of them that have cameras. */
export const useSwitchPorts = (network: NetworkRecord, sn: string) =>
  useRead(['switchPorts', sn], async () => {
    const [{ success, msg, ports = [] }, cameras] = await Promise.all([
      callInTenant(network, () => getSwitchPorts(sn)),
      fetchCCTVData(network, sn),
    ]);
    if (!success) throw new Error(msg);
    return { ports, cameras };
  });
