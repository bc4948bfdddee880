import { listShareNetworks } from '#/model/share/listShareNetworks';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import type { SharedGroup } from '#/services/cloud/networkSharing';
import { devicesOf } from './devicesOf';
import { readSharedList } from './readSharedList';
import type { SyncRun } from './syncRun';
import { takeGroups, takeSnapshot } from './takeGroups';
import { asUnlisted, strikeListed, type UnlistedNetworks } from './unlisted';

/** Converts what the cloud's list of shared networks says about a network to fields of its record. */
const fieldsOf = (group: SharedGroup): Partial<NetworkRecord> => {
  const { tenantId, tenantName, groupName, netOptimizeType, extendGroup, devTypeDetail } = group;
  return {
    tenantId,
    tenantName,
    networkName: groupName,
    isTolvarDemo: !!extendGroup,
    extendGroup,
    ...(netOptimizeType ? ({ sceneType: netOptimizeType } satisfies Partial<NetworkRecord>) : {}),
    ...devicesOf(
      devTypeDetail?.map(({ productType, onCount, totalCount }) => ({
        type: productType,
        onlineCount: onCount,
        totalCount,
      })),
    ),
  };
};

/**
 * Reads from the cloud the networks that others share with the user, and brings the records on the phone in line with
 * them. Returns the networks on the phone that are neither in this list nor in that of the user's own networks, or
 * undefined if this list couldn't be read. `unlistedIds`: the networks that were missing in the list of his own ones.
 */
export const pullShared = async (
  run: SyncRun,
  unlistedIds: UnlistedNetworks,
): Promise<UnlistedNetworks | undefined> => {
  const snapshot = takeSnapshot();
  const unlistedNetworks = new Set([
    ...asUnlisted([...networkStore.networkListShareToMap('SYNCOK').values(), ...listShareNetworks()]),
    ...unlistedIds,
  ]);
  const groups = await readSharedList(run);
  if (!groups) return undefined;
  await takeGroups(run, groups, fieldsOf, snapshot);
  strikeListed(unlistedNetworks, groups);
  return unlistedNetworks;
};
