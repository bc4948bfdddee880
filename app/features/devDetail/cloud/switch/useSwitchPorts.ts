import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { callInTenant } from '#/services/cloud/tenants';
import { getSwitchPorts } from '../../blocks/portMapApi';
import { readCameras } from './cameraPorts';

export const switchPortsKey = (sn: string, ...more: string[]) => ['switchPorts', sn, ...more];

/** Reads a switch's ports as the cloud last collected them, and its cameras, if they can be read. */
export const useSwitchPorts = (network: NetworkRecord, sn: string, every?: number) =>
  useRead(
    switchPortsKey(sn),
    async () => {
      const [{ ports }, cameras] = await Promise.all([
        ensureSuccess(callInTenant(network, () => getSwitchPorts(sn))),
        readCameras(network, sn),
      ]);
      return { ports: demandList(ports), cameras };
    },
    every,
  );
