import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { failed } from '#/services/cloud/cloudCall';
import { fetchNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';
import { readOwnList } from './readOwnList';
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
const UNAVAILABLE_CODES = [429, 500, 5001];

/** Returns the code with which the cloud answers a question about the network. */
const askForNetwork = async (network: NetworkRecord): Promise<number> => {
  // Another phone with the same login may just have gone into another tenant.
  const { code = 0 } = await withTenant(network, () => fetchNetworkKvFromNimbo(network), { anew: true }).catch(failed);
  return code;
};

/** Asks the cloud whether it no longer has the network, or no longer shows it to the user. */
export const isGoneInCloud = async (network: NetworkRecord): Promise<boolean> =>
  NETWORK_GONE_CODES.includes(await askForNetwork(network));

/**
 * Like `isGoneInCloud`, for a network that no list names while others are listed. Then any refusal says that it is gone,
 * unless the cloud is unavailable.
 */
const isRefusedByCloud = async (network: NetworkRecord): Promise<boolean> => {
  const code = await askForNetwork(network);
  return code > 0 && !UNAVAILABLE_CODES.includes(code);
};

const PARALLEL_REQUESTS = 20;

/** Asks the cloud about each of these networks, and returns those that it no longer has. */
const findGone = async (run: SyncRun, networks: NetworkRecord[], areOthersListed: boolean) => {
  const isGone = areOthersListed ? isRefusedByCloud : isGoneInCloud;
  const goneNetworks: NetworkRecord[] = [];
  for (let index = 0; index < networks.length && !run.over; index += PARALLEL_REQUESTS) {
    const batch = networks.slice(index, index + PARALLEL_REQUESTS);
    // The cloud can't be asked about a network without an id. It counts as gone because no list names it.
    const areGone = await Promise.all(batch.map((network) => !network.nimboGroupId || isGone(network)));
    goneNetworks.push(...batch.filter((_, position) => areGone[position]));
  }
  return goneNetworks;
};

/**
 * Deletes from the phone the networks that the cloud no longer has, with their stored passwords. `unlistedIds`: the
 * networks that the cloud's lists of own and shared networks didn't name. Before that, asks the cloud about each.
 */
export const dropUnlisted = async (run: SyncRun, unlistedIds: UnlistedNetworks): Promise<void> => {
  if (!unlistedIds.size) return;
  // A cloud with problems may list nothing.
  let areOthersListed = false;
  // One that was shared may be the user's own by now.
  const isListRead = await readOwnList(run, false, (groups) => {
    areOthersListed ||= groups.length > 0;
    strikeListed(unlistedIds, groups);
  });
  if (!isListRead) return;

  const isStillUnlisted = ({ lnid, syncNimboStatus, syncNimboTime }: NetworkRecord) => {
    // Networks that the cloud has refused or not got yet exist only here.
    const wasInCloud = syncNimboStatus === 'SYNCOK' || syncNimboStatus === 'DELETE';
    // The lists may be older than a synchronisation that has ended since.
    const isSyncedSince = unlistedIds.get(lnid) !== syncNimboTime;
    return wasInCloud && unlistedIds.has(lnid) && !isSyncedSince;
  };
  const unlistedNetworks = networkStore.queryNetwork({ filter: isStillUnlisted });
  const goneNetworks = await findGone(run, unlistedNetworks, areOthersListed);
  if (run.over) return;
  const networksToDelete: NetworkRecord[] = [];
  for (const network of goneNetworks.filter(isStillUnlisted)) {
    const { lnid, isSent, syncNimboStatus } = network;
    // A pushed network that no list has ever named went into another tenant: it is pushed again.
    const isAstray = isSent && syncNimboStatus === 'SYNCOK';
    if (isAstray) await networkStore.updateNetwork({ lnid, nimboGroupId: undefined, syncNimboStatus: 'NOSYNC' });
    else networksToDelete.push(network);
  }
  if (networksToDelete.length) await networkStore.batchDeleteNetworks(networksToDelete);
};
