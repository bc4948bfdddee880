import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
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

/**
 * The one place where a synchronisation takes networks off the phone, and with them the passwords of their devices. A
 * list misses what moves up a page while it is read, what changes hands, and everything when somebody with the same login
 * works in another tenant. So the user's own list is read whole twice more, and what was heard of since stays.
 */
export const dropUnlisted = async (run: SyncRun, unlisted: Unlisted): Promise<void> => {
  for (let look = 1; look <= 2; look++) {
    if (!unlisted.size || run.over) return;
    if (!(await readOwnList(run, false, (groups) => strikeListed(unlisted, groups)))) return;
  }
  // What the cloud has refused or not yet taken is nowhere else.
  const gone = networkStore.queryNetwork({
    filter: ({ lnid, syncNimboStatus, syncNimboTime }) =>
      (syncNimboStatus === 'SYNCOK' || syncNimboStatus === 'DELETE') &&
      unlisted.has(lnid) &&
      unlisted.get(lnid) === syncNimboTime,
  });
  if (gone.length) await networkStore.batchDeleteNetworks(gone);
};
