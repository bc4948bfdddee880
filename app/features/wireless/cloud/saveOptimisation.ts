import { accepted } from '#/core/accepted';
import { type Begun, goOn } from '#/core/goOn';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { selectWifiEnvironment, switchGroupScanConfig } from './ratioConfig';

/** What the user has changed of what the cloud's optimisation goes by. `scan`: access points scan when they first come online. */
export type OptimisationChange = { scene?: string; scan?: boolean };

export const saveOptimisation = (network: NetworkRecord, change: OptimisationChange, begun: Begun): Promise<void> =>
  goOn(begun, change, async () => {
    const { scene, scan } = change;
    return [
      ...(scene === undefined ? [] : [{ run: () => accepted(selectWifiEnvironment(network, scene)) }]),
      ...(scan === undefined ? [] : [{ run: () => accepted(switchGroupScanConfig(network, scan)) }]),
    ];
  });
