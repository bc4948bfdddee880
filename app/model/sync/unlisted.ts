import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { failed } from '#/services/cloud/cloudCall';
import { fetchNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';
import type { SyncRun } from './syncRun';
import { type CloudGroup, lnidOf } from './takeGroups';

/** The ids of networks that no list of the cloud has named yet. */
export type UnlistedNetworks = Set<string>;

export const asUnlisted = (records: Iterable<NetworkRecord>): UnlistedNetworks =>
  new Set([...records].map(({ lnid }) => lnid));

/** The ids of networks that this phone has added to the cloud, until a list names them: that may take a moment. */
export const newLnids = new Set<string>();

export const strikeListed = (unlistedIds: UnlistedNetworks, groups: CloudGroup[]): void => {
  for (const lnid of groups.map(lnidOf)) {
    unlistedIds.delete(lnid);
    newLnids.delete(lnid);
  }
};

/** Codes for a network that doesn't exist, or that the user may not see. */
export const NETWORK_GONE_CODES = [19, 2047, 31017];
const UNAVAILABLE_CODES = [429, 500, 5001];

/** Returns the code with which the cloud answers a question about the network in one of the user's tenants. */
const askForNetwork = async (network: NetworkRecord, tenantId = network.tenantId): Promise<number> => {
  // Another window with the same login may just have gone into another tenant.
  const ask = withTenant({ tenantId }, () => fetchNetworkKvFromNimbo(network), { anew: true });
  const { code = 0 } = await ask.catch(failed);
  return code;
};

/** Asks the cloud whether it no longer has the network, or no longer shows it to the user. */
export const isGoneInCloud = async (network: NetworkRecord): Promise<boolean> =>
  NETWORK_GONE_CODES.includes(await askForNetwork(network));

/**
 * Like `isGoneInCloud`, for a network that no list names. If others are listed, any refusal says that it is gone, unless
 * the cloud is unavailable. The cloud can't be asked about a network without an id.
 */
const isUnlistedGone = async (run: SyncRun, network: NetworkRecord, areOthersListed: boolean): Promise<boolean> => {
  if (!network.nimboGroupId) return true;
  // One that was shared may be the user's own by now.
  for (const tenantId of new Set([network.tenantId, run.tenantId])) {
    const code = await askForNetwork(network, tenantId);
    const isRefused = code > 0 && !UNAVAILABLE_CODES.includes(code);
    if (!(areOthersListed ? isRefused : NETWORK_GONE_CODES.includes(code))) return false;
  }
  return true;
};

const PARALLEL_REQUESTS = 20;

/**
 * Deletes from the phone the networks that the cloud no longer has, with their stored passwords. `unlistedIds`: the
 * networks that the cloud's lists of own and shared networks didn't name. Before that, asks the cloud about each.
 */
export const dropUnlisted = async (run: SyncRun, unlistedIds: UnlistedNetworks): Promise<void> => {
  const syncedNetworks = networkStore.queryNetwork({ filter: ({ syncNimboStatus }) => syncNimboStatus === 'SYNCOK' });
  const unlistedNetworks = syncedNetworks.filter(({ lnid }) => unlistedIds.has(lnid) && !newLnids.has(lnid));
  const listedNetworks = syncedNetworks.filter(({ lnid }) => !unlistedIds.has(lnid));
  // A cloud with problems may list nothing, or only the networks that others share with the user.
  const isOwnListed = listedNetworks.some(({ isShared }) => !isShared);
  const areOthersListed = ({ isShared }: NetworkRecord) => (isShared ? listedNetworks.length > 0 : isOwnListed);
  const goneNetworks: NetworkRecord[] = [];
  for (let index = 0; index < unlistedNetworks.length && !run.over; index += PARALLEL_REQUESTS) {
    const batch = unlistedNetworks.slice(index, index + PARALLEL_REQUESTS);
    const areGone = await Promise.all(batch.map((network) => isUnlistedGone(run, network, areOthersListed(network))));
    goneNetworks.push(...batch.filter((_, position) => areGone[position]));
  }
  if (goneNetworks.length && !run.over) await networkStore.batchDeleteNetworks(goneNetworks);
};
