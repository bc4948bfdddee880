import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { fetchNetworkKvFromNimbo } from '#/services/cloud/networkSettings';
import { withTenant } from '#/services/cloud/tenants';
import { readOwnList } from './readOwnList';
import type { SyncRun } from './syncRun';
import { type CloudGroup, lnidOf } from './takeGroups';

/** Networks that no list of the cloud has named yet, with the time when each was last heard of. */
export type Unlisted = Map<string, number | undefined>;

export const asUnlisted = (records: Iterable<NetworkRecord>): Unlisted =>
  new Map([...records].map(({ lnid, syncNimboTime }) => [lnid, syncNimboTime]));

export const strikeListed = (unlisted: Unlisted, groups: CloudGroup[]): void => {
  for (const group of groups) unlisted.delete(lnidOf(group));
};

/** So many networks are asked for at once. */
const BATCH = 20;

/** Those of the user's own that the cloud doesn't know by their number either. When it says nothing, they are there. */
const missing = async (run: SyncRun, networks: NetworkRecord[]): Promise<NetworkRecord[]> => {
  const gone: NetworkRecord[] = [];
  for (let i = 0; i < networks.length && !run.over; i += BATCH) {
    const batch = networks.slice(i, i + BATCH);
    const answers = await withTenant(run, () => Promise.all(batch.map((one) => fetchNetworkKvFromNimbo(one))), {
      anew: true,
    });
    gone.push(...batch.filter((_, at) => !!answers[at]?.code));
  }
  return gone;
};

/**
 * The one place where a synchronisation takes networks off the phone, and with them the passwords of their devices. A
 * list misses what moves up a page while it is read, what changes hands, and everything when somebody with the same login
 * works in another tenant. So the user's own list is read whole twice more, what was heard of since stays, and the cloud
 * is asked for each network by itself.
 */
export const dropUnlisted = async (run: SyncRun, unlisted: Unlisted): Promise<void> => {
  for (let look = 1; look <= 2; look++) {
    if (!unlisted.size || run.over) return;
    if (!(await readOwnList(run, false, (groups) => strikeListed(unlisted, groups)))) return;
  }
  // What the cloud has refused or not yet taken is nowhere else.
  const isUnheardOf = ({ lnid, syncNimboStatus, syncNimboTime }: NetworkRecord) =>
    (syncNimboStatus === 'SYNCOK' || syncNimboStatus === 'DELETE') &&
    unlisted.has(lnid) &&
    unlisted.get(lnid) === syncNimboTime;
  const isOwn = ({ tenantId, nimboGroupId }: NetworkRecord) => tenantId === run.tenantId && !!nimboGroupId;
  const left = networkStore.queryNetwork({ filter: isUnheardOf });
  const gone = [...left.filter((one) => !isOwn(one)), ...(await missing(run, left.filter(isOwn)))].filter(isUnheardOf);
  if (run.over) return;
  // One that no list has ever named went into another tenant: it is pushed again.
  const isAstray = ({ isSent, syncNimboStatus }: NetworkRecord) => !!isSent && syncNimboStatus === 'SYNCOK';
  const astray = gone.filter(isAstray);
  const dropped = gone.filter((one) => !isAstray(one));
  for (const { lnid } of astray) {
    await networkStore.updateNetwork({ lnid, nimboGroupId: undefined, syncNimboStatus: 'NOSYNC' });
  }
  if (dropped.length) await networkStore.batchDeleteNetworks(dropped);
};
