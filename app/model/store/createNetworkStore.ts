import type { Vault } from '#/core/storage/secrets';
import type { LineStorage } from './lineChunks';
import type { NetworkRecord, SyncStatus } from './NetworkRecord';
import { type Query, queryRecords } from './queryRecords';
import { createStoredRecords } from './storedRecords';

type Fields = Partial<NetworkRecord> & { lnid: string };

export const createNetworkStore = (storage: LineStorage, openVault: () => Promise<Vault>) => {
  const listeners = new Set<() => void>();
  /** Changed in memory only; the next flush writes these first. */
  const changed = new Set<string>();

  const announce = () => {
    for (const listener of [...listeners]) listener();
  };

  const stored = createStoredRecords(storage, openVault, announce);
  const { records, loading, write, replace, isWifiLost } = stored;

  let sweep: Promise<void> = loading;
  let nextSweep: Promise<void> | undefined;

  const merge = (record: Fields): boolean => {
    const known = records.get(record.lnid);
    if (known && known !== record) Object.assign(known, record);
    return !!known;
  };

  const upsert = (record: Fields) => {
    if (!merge(record)) records.set(record.lnid, record);
  };

  const commit = (lnids: string[] = []) => {
    const done = write(lnids);
    announce();
    return done;
  };

  const removeAll = (lnids: string[]) => {
    for (const lnid of lnids) stored.remove(lnid);
    return commit();
  };

  const inSight = () => [...records.values()].filter(({ lnidInSight }) => !lnidInSight);

  const inState = (status: SyncStatus, belongs: (record: NetworkRecord) => boolean) =>
    new Map(
      inSight().flatMap((record) =>
        record.syncNimboStatus === status && belongs(record) ? [[record.lnid, record]] : [],
      ),
    );

  /** Out of sight, under an id that nobody else's network has. */
  const putAway = (record: NetworkRecord) => {
    record.lnidInSight = record.lnid;
    stored.move(record, `${record.nimboUserId}/${record.lnid}`);
  };

  const bringBack = (record: NetworkRecord) => {
    const { lnid, lnidInSight = lnid } = record;
    // It was set up anew meanwhile.
    if (records.has(lnidInSight)) return stored.remove(lnid);
    delete record.lnidInSight;
    stored.move(record, lnidInSight);
  };

  return {
    /** Settled once the stored records are here. */
    loading,

    /** Hands out the store's own records. Without a sort no order is promised. */
    queryNetwork: (query?: Query): NetworkRecord[] => queryRecords(inSight(), query),

    /** A record with the same `lnid` is replaced. */
    createNetwork: async (record: NetworkRecord): Promise<NetworkRecord> => {
      replace(record);
      await commit([record.lnid]);
      return record;
    },

    /** Does nothing when the network is gone: an open screen must not bring it back. */
    updateNetwork: async (record: Fields): Promise<void> => {
      if (merge(record)) await commit([record.lnid]);
    },

    upsertNetwork: (record: NetworkRecord): Promise<void> => {
      upsert(record);
      return commit([record.lnid]);
    },

    /** Sets the given fields and leaves the others, whatever the flag; `flushDb` writes and announces them. */
    upsertNetworkInMem: (record: Fields, _flag?: boolean): void => {
      upsert(record);
      changed.add(record.lnid);
    },

    /**
     * Writes every record that was changed in place. While the records are being gone through, further calls share one
     * more round.
     */
    flushDb: (): Promise<void> => {
      announce();
      nextSweep ??= sweep.then(() => {
        nextSweep = undefined;
        const lnids = [...new Set([...changed, ...records.keys()])];
        changed.clear();
        sweep = write(lnids);
        return sweep;
      });
      return nextSweep;
    },

    /** Settled once the records that `flushDb` was called for are on the phone. */
    flushed: (): Promise<void> => nextSweep ?? sweep,

    deleteNetwork: (lnid: string): Promise<void> => removeAll([lnid]),

    batchDeleteNetworks: (gone: { lnid: string }[]): Promise<void> => removeAll(gone.map(({ lnid }) => lnid)),

    clearNetworks: (): Promise<void> => {
      stored.removeAll();
      return commit();
    },

    /** Takes what the cloud kept for this account; a record with a known `lnid` is replaced. */
    importNetworks: (list: NetworkRecord[] | null | undefined): Promise<void> => {
      const given = (Array.isArray(list) ? list : []).filter(
        (record) => typeof record?.lnid === 'string' && record.lnid,
      );
      for (const record of given) replace(record);
      return commit(given.map(({ lnid }) => lnid));
    },

    /**
     * Leaves in sight only what `isHis`. The networks of others wait, whole, until they are shown to their owner again:
     * whoever has the phone meanwhile may have one with the same id.
     */
    showTo: async (isHis: (record: NetworkRecord) => boolean): Promise<void> => {
      const foreign = inSight().filter((record) => !isHis(record));
      const returning = [...records.values()].filter((record) => record.lnidInSight && isHis(record));
      foreign.forEach(putAway);
      returning.forEach(bringBack);
      const moved = [...foreign, ...returning];
      if (moved.length) await commit(moved.map(({ lnid }) => lnid));
    },

    /** The ids of all networks, also of those out of sight. */
    knownLnids: (): Set<string> => new Set([...records.values()].map(({ lnid, lnidInSight = lnid }) => lnidInSight)),

    /** False while some of its passwords cannot be read: it must not go to the cloud or a device without them. */
    isUnlocked: ({ lnid }: { lnid: string }): boolean => stored.isSecretsOpen(lnid) && !isWifiLost(lnid),

    /** Passwords of its Wi-Fi were here and will not come back: they have to be set again, or read from its devices. */
    isWifiLost: ({ lnid }: { lnid: string }): boolean => isWifiLost(lnid),

    getNetworkCount: (): number => inSight().length,

    hasUnSyncNetwork: (): boolean => inSight().some((record) => record.syncNimboStatus === 'NOSYNC'),

    /** The tenant's own networks in that state, by `lnid`. */
    networkListToMap: (tenantId: number, status: SyncStatus): Map<string, NetworkRecord> =>
      inState(status, (record) => record.tenantId === tenantId && !record.isShared),

    /** The shared networks in that state, by `lnid`. */
    networkListShareToMap: (status: SyncStatus): Map<string, NetworkRecord> =>
      inState(status, (record) => record.isShared === true),

    /** "change" comes once for each operation or flush that may have changed records. */
    addListener: (_event: 'change', listener: () => void) => {
      listeners.add(listener);
      return { remove: () => void listeners.delete(listener) };
    },
  };
};
