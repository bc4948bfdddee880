import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { failed } from '#/services/cloud/cloudCall';
import { fetchNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';
import { readOwnList } from './readOwnList';
import { readSharedList } from './readSharedList';
import type { SyncRun } from './syncRun';
import { type CloudGroup, lnidOf } from './takeGroups';

/** The ids of networks that no list of the cloud has named yet, with the time when each was last synchronised. */
export type UnlistedNetworks = Map<string, number | undefined>;

export const asUnlisted = (records: Iterable<NetworkRecord>): UnlistedNetworks =>
  new Map([...records].map(({ lnid, syncNimboTime }) => [lnid, syncNimboTime]));

export const strikeListed = (unlistedIds: UnlistedNetworks, groups: CloudGroup[]): void => {
  for (const group of groups) unlistedIds.delete(lnidOf(group));
};

/** Codes for a network that doesn't exist, or that the user may not see. */
export const NETWORK_GONE_CODES = [19, 2047, 31017];

/**
 * Asks the cloud whether it no longer has the network, or no longer shows it to the user. Enters its tenant again before:
 * another phone with the same login may just have gone into another one.
 */
export const isGoneInCloud = async (network: NetworkRecord): Promise<boolean> => {
  const { code = 0 } = await withTenant(network, () => fetchNetworkKvFromNimbo(network), { anew: true }).catch(failed);
  return NETWORK_GONE_CODES.includes(code);
};

const UNAVAILABLE_CODES = [429, 500, 5001];

/** Whether each list names any network. An empty one may come from a cloud that has problems. */
type FilledLists = { own: boolean; shared: boolean };

/**
 * Whether the code says that a network is gone. While the lists name others, any refusal does, unless the cloud is
 * unavailable.
 */
const isGone = ({ isShared }: NetworkRecord, filledLists: FilledLists, code = 0): boolean => {
  const isCloudSound = filledLists.own || (isShared && filledLists.shared);
  return isCloudSound ? code > 0 && !UNAVAILABLE_CODES.includes(code) : NETWORK_GONE_CODES.includes(code);
};

const PARALLEL_REQUESTS = 20;

/**
 * Asks the cloud about each of these networks, and returns those that it no longer has. `filledLists`: which of the
 * cloud's lists name any network. If none does, the cloud may have problems, and fewer refusals count.
 */
const findGone = async (
  run: SyncRun,
  networks: NetworkRecord[],
  filledLists: FilledLists,
): Promise<NetworkRecord[]> => {
  const goneNetworks: NetworkRecord[] = [];
  for (const tenantId of new Set(networks.map((network) => network.tenantId))) {
    const networksOfTenant = networks.filter((network) => network.tenantId === tenantId);
    for (let index = 0; index < networksOfTenant.length && !run.over; index += PARALLEL_REQUESTS) {
      const batch = networksOfTenant.slice(index, index + PARALLEL_REQUESTS);
      const readBatch = () => Promise.all(batch.map((network) => fetchNetworkKvFromNimbo(network)));
      // The user may not even enter a tenant that no longer shares anything with him.
      const answers = await withTenant({ tenantId }, readBatch, { anew: true }).catch((error) =>
        batch.map(() => failed(error)),
      );
      goneNetworks.push(...batch.filter((network, position) => isGone(network, filledLists, answers[position]?.code)));
    }
  }
  return goneNetworks;
};

/**
 * Reads both lists again, and strikes the networks that they name from `unlistedIds`. Returns undefined if a list can't
 * be read to its end.
 */
const readListsAgain = async (run: SyncRun, unlistedIds: UnlistedNetworks): Promise<FilledLists | undefined> => {
  let hasOwn = false;
  const takePage = (groups: CloudGroup[]) => {
    hasOwn ||= groups.length > 0;
    strikeListed(unlistedIds, groups);
  };
  if (!(await readOwnList(run, false, takePage))) return undefined;
  const sharedGroups = await readSharedList(run);
  if (!sharedGroups) return undefined;
  strikeListed(unlistedIds, sharedGroups);
  return { own: hasOwn, shared: sharedGroups.length > 0 };
};

/**
 * Reads both lists twice more, and strikes the networks that they name from `unlistedIds`. Returns undefined if none is
 * left, or if a list can't be read to its end.
 */
const readListsTwice = async (run: SyncRun, unlistedIds: UnlistedNetworks): Promise<FilledLists | undefined> => {
  let filledLists: FilledLists | undefined;
  for (let round = 1; round <= 2; round++) {
    if (!unlistedIds.size || run.over) return undefined;
    filledLists = await readListsAgain(run, unlistedIds);
    if (!filledLists) return undefined;
  }
  return filledLists;
};

/**
 * Deletes from the phone the networks that the cloud no longer has, with their stored passwords. `unlistedIds`: the
 * networks that the cloud's lists of own and shared networks didn't name. As networks may move between the lists
 * meanwhile, reads both twice more, then asks the cloud about each network that is still missing. If the phone has sent
 * it to the cloud, but no list has ever named it, sends it again instead of deleting it.
 */
export const dropUnlisted = async (run: SyncRun, unlistedIds: UnlistedNetworks): Promise<void> => {
  const filledLists = await readListsTwice(run, unlistedIds);
  if (!filledLists) return;

  const isStillUnlisted = ({ lnid, syncNimboStatus, syncNimboTime }: NetworkRecord) => {
    // Networks that the cloud has refused or not got yet exist only here.
    const wasInCloud = syncNimboStatus === 'SYNCOK' || syncNimboStatus === 'DELETE';
    const isSyncedSince = unlistedIds.get(lnid) !== syncNimboTime;
    return wasInCloud && unlistedIds.has(lnid) && !isSyncedSince;
  };
  const unlistedNetworks = networkStore.queryNetwork({ filter: isStillUnlisted });
  // The cloud can't be asked about these. They count as gone because no list names them.
  const networksWithoutId = unlistedNetworks.filter(({ nimboGroupId }) => !nimboGroupId);
  const networksWithId = unlistedNetworks.filter(({ nimboGroupId }) => nimboGroupId);
  const removedNetworks = await findGone(run, networksWithId, filledLists);
  if (run.over) return;
  const goneNetworks = [...networksWithoutId, ...removedNetworks].filter(isStillUnlisted);

  // A pushed network that no list has ever named went into another tenant: it is pushed again.
  const isInOtherTenant = ({ isSent, syncNimboStatus }: NetworkRecord) => !!isSent && syncNimboStatus === 'SYNCOK';
  const networksToDelete = goneNetworks.filter((network) => !isInOtherTenant(network));
  for (const { lnid } of goneNetworks.filter(isInOtherTenant)) {
    await networkStore.updateNetwork({ lnid, nimboGroupId: undefined, syncNimboStatus: 'NOSYNC' });
  }
  if (networksToDelete.length) await networkStore.batchDeleteNetworks(networksToDelete);
};
