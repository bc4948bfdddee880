import { store } from '#/core/store/store';
import { getMixProductTypeNum } from '#/model/catalog/deviceKinds';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { devicesOf } from './devicesOf';
import { type OwnGroup, readOwnList } from './readOwnList';
import type { SyncRun } from './syncRun';
import { takeGroups, takeSnapshot } from './takeGroups';
import { asUnlisted, strikeListed, type UnlistedNetworks } from './unlisted';

/**
 * Reads the user's own networks from the cloud and brings the records on the phone in line with them. Returns the ids
 * of networks on the phone that the cloud doesn't list, or undefined if the list wasn't read to its end.
 */
export const pullOwn = async (run: SyncRun): Promise<UnlistedNetworks | undefined> => {
  const tenantName = store.getState().app.nimboAuth?.tenantName;
  const { tenantId } = run;
  const snapshot = takeSnapshot();
  const unlistedIds = asUnlisted(networkStore.networkListToMap(tenantId, 'SYNCOK').values());
  const fieldsOf = ({ name, staCount, upRate, downRate, devTypeDetail }: OwnGroup): Partial<NetworkRecord> => ({
    tenantId,
    tenantName,
    networkName: name,
    staCount,
    upRate,
    downRate,
    ...devicesOf(devTypeDetail),
    mixSceneData: getMixProductTypeNum(devTypeDetail),
  });
  const isComplete = await readOwnList(run, async (groups) => {
    await takeGroups(run, groups, fieldsOf, snapshot);
    strikeListed(unlistedIds, groups);
  });
  return isComplete ? unlistedIds : undefined;
};
