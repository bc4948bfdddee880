import { listShareNetworks } from '#/model/share/listShareNetworks';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getShareNetworkList, type SharedGroup } from '#/services/cloud/networkSharing';
import { setDevices } from './setDevices';
import type { SyncRun } from './syncRun';
import { knownLnids, takeGroups } from './takeGroups';
import { asUnlisted, strikeListed, type Unlisted } from './unlisted';

const fill = (group: SharedGroup, record: NetworkRecord) => {
  const { tenantId, tenantName, groupName, netOptimizeType, extendGroup, devTypeDetail } = group;
  Object.assign(record, { tenantId, tenantName, networkName: groupName, isTolvarDemo: !!extendGroup, extendGroup });
  if (netOptimizeType) record.sceneType = netOptimizeType;
  setDevices(
    record,
    devTypeDetail?.map(({ productType, onCount, totalCount }) => ({
      type: productType,
      onlineCount: onCount,
      totalCount,
    })),
  );
};

/**
 * Takes over the list of networks that others share. Gives those that are not on it any more, with what is left of
 * `unlisted`; nothing when the list could not be read.
 */
export const pullShared = async (run: SyncRun, unlisted: Unlisted): Promise<Unlisted | undefined> => {
  const known = knownLnids();
  const left = new Map([
    ...asUnlisted([...networkStore.networkListShareToMap('SYNCOK').values(), ...listShareNetworks()]),
    ...unlisted,
  ]);
  const { success, groups } = await getShareNetworkList();
  if (run.over || !success || !Array.isArray(groups)) return undefined;
  await takeGroups(run, groups, fill, known);
  strikeListed(left, groups);
  return left;
};
