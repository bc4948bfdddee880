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

  const inState = (status: SyncStatus, belongs: (record: NetworkRecord) => boolean) =>
    new Map([...records].filter(([, record]) => record.syncNimboStatus === status && belongs(record)));

  return {
    /** Settled once the stored records are here. */
    loading,

    /** Hands out the store's own records. Without a sort no order is promised. */
    queryNetwork: (query?: Query): NetworkRecord[] => queryRecords(records.values(), query),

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

    /** False while some of its passwords cannot be read: it must not go to the cloud or a device without them. */
    isUnlocked: ({ lnid }: { lnid: string }): boolean => stored.isSecretsOpen(lnid) && !isWifiLost(lnid),

    /** Passwords of its Wi-Fi were here and will not come back: they have to be set again, or read from its devices. */
    isWifiLost: ({ lnid }: { lnid: string }): boolean => isWifiLost(lnid),

    getNetworkCount: (): number => records.size,

    hasUnSyncNetwork: (): boolean => [...records.values()].some((record) => record.syncNimboStatus === 'NOSYNC'),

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
