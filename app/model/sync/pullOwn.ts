import { store } from '#/core/store/store';
import { getMixProductTypeNum } from '#/model/catalog/deviceKinds';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { type OwnGroup, readOwnList } from './readOwnList';
import { setDevices } from './setDevices';
import type { SyncRun } from './syncRun';
import { knownLnids, takeGroups } from './takeGroups';
import { asUnlisted, strikeListed, type Unlisted } from './unlisted';

/**
 * Takes over the tenant's list of networks. Gives those of the phone's that are not on it; nothing when the list could
 * not be read to its end.
 */
export const pullOwn = async (
  run: SyncRun,
  tenantId: number,
  pushed: NetworkRecord[],
  refused: NetworkRecord[],
): Promise<Unlisted | undefined> => {
  const tenantName = store.getState().app.nimboAuth?.tenantName;
  const known = knownLnids();
  // What the cloud has only just taken may not be on its list yet.
  const own = [...networkStore.networkListToMap(tenantId, 'SYNCOK').values()].filter((one) => !pushed.includes(one));
  // What the cloud neither lists nor has ever taken from us belongs to somebody else there: the user is rid of it.
  const neverOurs = refused.filter(({ nimboGroupId }) => !nimboGroupId);
  const unlisted = asUnlisted([...own, ...neverOurs]);
  const fill = ({ name, staCount, upRate, downRate, devTypeDetail }: OwnGroup, record: NetworkRecord) => {
    Object.assign(record, { tenantId, tenantName, networkName: name, staCount, upRate, downRate });
    setDevices(record, devTypeDetail);
    record.mixSceneData = getMixProductTypeNum(devTypeDetail);
  };
  const isComplete = await readOwnList(run, true, async (groups) => {
    await takeGroups(run, groups, fill, known, refused);
    strikeListed(unlisted, groups);
  });
  return isComplete ? unlisted : undefined;
};
