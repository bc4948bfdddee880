import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { type CloudGroup, lnidOf } from './takeGroups';

/** Networks that no list of the cloud has named yet, with the time when each was last heard of. */
export type Unlisted = Map<string, number | undefined>;

export const asUnlisted = (records: Iterable<NetworkRecord>): Unlisted =>
  new Map([...records].map(({ lnid, syncNimboTime }) => [lnid, syncNimboTime]));

export const strikeListed = (unlisted: Unlisted, groups: CloudGroup[]): void => {
  for (const group of groups) unlisted.delete(lnidOf(group));
};

/** Removes those of which nothing has been heard since, but none that was created anew. */
export const dropUnlisted = async (unlisted: Unlisted): Promise<void> => {
  const gone = networkStore.queryNetwork({
    filter: ({ lnid, syncNimboStatus, syncNimboTime }) =>
      (syncNimboStatus === 'SYNCOK' || syncNimboStatus === 'DELETE') &&
      unlisted.has(lnid) &&
      unlisted.get(lnid) === syncNimboTime,
  });
  if (gone.length) await networkStore.batchDeleteNetworks(gone);
};
