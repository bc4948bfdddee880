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
export type Unlisted = Map<string, number | undefined>;

export const asUnlisted = (records: Iterable<NetworkRecord>): Unlisted =>
  new Map([...records].map(({ lnid, syncNimboTime }) => [lnid, syncNimboTime]));

export const strikeListed = (unlisted: Unlisted, groups: CloudGroup[]): void => {
  for (const group of groups) unlisted.delete(lnidOf(group));
};

/** Codes for a network that doesn't exist, or that the user may not see. */
export const NETWORK_GONE_CODES = [19, 2047, 31017];
const UNAVAILABLE_CODES = [429, 500, 5001];

/** Whether each list names any network. An empty one may come from a cloud that has problems. */
type Named = { own: boolean; shared: boolean };

/**
 * Whether the code says that a network is gone. While the lists name others, any refusal does, unless the cloud is
 * unavailable.
 */
const isGone = ({ isShared }: NetworkRecord, named: Named, code = 0): boolean => {
  const isSound = named.own || (isShared && named.shared);
  return isSound ? code > 0 && !UNAVAILABLE_CODES.includes(code) : NETWORK_GONE_CODES.includes(code);
};

const PARALLEL_REQUESTS = 20;

/** Asks the cloud about each network, and returns those that are gone. */
const missing = async (run: SyncRun, networks: NetworkRecord[], named: Named): Promise<NetworkRecord[]> => {
  const removedNetworks: NetworkRecord[] = [];
  for (const tenantId of new Set(networks.map((network) => network.tenantId))) {
    const existingNetworks = networks.filter((network) => network.tenantId === tenantId);
    for (let i = 0; i < existingNetworks.length && !run.over; i += PARALLEL_REQUESTS) {
      const batch = existingNetworks.slice(i, i + PARALLEL_REQUESTS);
      const ask = () => Promise.all(batch.map((network) => fetchNetworkKvFromNimbo(network)));
      // The user may not even enter a tenant that no longer shares anything with him.
      const answers = await withTenant({ tenantId }, ask, { anew: true }).catch((error) =>
        batch.map(() => failed(error)),
      );
      removedNetworks.push(...batch.filter((network, index) => isGone(network, named, answers[index]?.code)));
    }
  }
  return removedNetworks;
};

/**
 * Deletes networks that the cloud no longer lists, with their stored passwords. Lists can be incomplete: a network may
 * move up a page or change hands while they are read, and another phone with the same login may switch the tenant. So
 * both lists are read twice more, and the cloud is asked about each missing network.
 */
export const dropUnlisted = async (run: SyncRun, unlisted: Unlisted): Promise<void> => {
  const named: Named = { own: false, shared: false };
  for (let look = 1; look <= 2; look++) {
    if (!unlisted.size || run.over) return;
    named.own = false;
    const strikeOwn = (groups: CloudGroup[]) => {
      named.own ||= groups.length > 0;
      strikeListed(unlisted, groups);
    };
    if (!(await readOwnList(run, false, strikeOwn))) return;
    const shared = await readSharedList(run);
    if (!shared) return;
    named.shared = shared.length > 0;
    strikeListed(unlisted, shared);
  }
  // Networks that the cloud has refused or not got yet exist only here.
  const isUnheardOf = ({ lnid, syncNimboStatus, syncNimboTime }: NetworkRecord) =>
    (syncNimboStatus === 'SYNCOK' || syncNimboStatus === 'DELETE') &&
    unlisted.has(lnid) &&
    unlisted.get(lnid) === syncNimboTime;
  const remainingNetworks = networkStore.queryNetwork({ filter: isUnheardOf });
  const unknown = remainingNetworks.filter(({ nimboGroupId }) => !nimboGroupId);
  const knownNetworks = remainingNetworks.filter(({ nimboGroupId }) => nimboGroupId);
  const removedNetworks = [...unknown, ...(await missing(run, knownNetworks, named))].filter(isUnheardOf);
  if (run.over) return;
  // A pushed network that no list has ever named went into another tenant: it is pushed again.
  const isAstray = ({ isSent, syncNimboStatus }: NetworkRecord) => !!isSent && syncNimboStatus === 'SYNCOK';
  const astray = removedNetworks.filter(isAstray);
  const dropped = removedNetworks.filter((network) => !isAstray(network));
  for (const { lnid } of astray) {
    await networkStore.updateNetwork({ lnid, nimboGroupId: undefined, syncNimboStatus: 'NOSYNC' });
  }
  if (dropped.length) await networkStore.batchDeleteNetworks(dropped);
};
