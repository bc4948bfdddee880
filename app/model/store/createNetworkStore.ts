import type { Vault } from '#/core/storage/secrets';
import type { TextStorage } from '#/platform/storage/types';
import type { NetworkRecord, SyncStatus } from './NetworkRecord';
import { type Query, queryRecords } from './queryRecords';
import { createStoredRecords } from './storedRecords';

type Fields = Partial<NetworkRecord> & { lnid: string };

/**
 * Returns the list of the networks that the phone knows, with functions that read and change it. It is kept in memory
 * and stored on the phone, with its passwords encrypted. Networks of other users are stored, too, but hidden.
 */
export const createNetworkStore = (storage: TextStorage, openVault: () => Promise<Vault>) => {
  const listeners = new Set<() => void>();

  const announce = () => {
    for (const listener of [...listeners]) listener();
  };

  const stored = createStoredRecords(storage, openVault, announce);
  const { records, write } = stored;

  let flush = Promise.resolve();
  let nextFlush: Promise<void> | undefined;

  const shownNetworks = () => [...records.values()].filter(({ isPutAway }) => !isPutAway);

  /** Sets the fields on the store's own record. Returns false if there is none, or only a hidden one. */
  const merge = (fields: Fields): boolean => {
    const record = records.get(fields.lnid);
    if (!record || record.isPutAway) return false;
    Object.assign(record, fields);
    return true;
  };

  const upsert = (record: Fields) => {
    if (!merge(record)) stored.add(record);
  };

  /** Stores the given networks, or all that have changed, and tells the listeners. */
  const commit = (networks?: { lnid: string }[]) => {
    const done = write(networks);
    announce();
    return done;
  };

  const removeAll = (lnids: string[]) => {
    const networks = lnids.map((lnid) => ({ lnid }));
    networks.forEach(stored.remove);
    return commit(networks);
  };

  /** Returns the networks in that state for which `isWanted` returns true, by `lnid`. */
  const networksInState = (status: SyncStatus, isWanted: (record: NetworkRecord) => boolean) =>
    new Map(
      shownNetworks()
        .filter((record) => record.syncNimboStatus === status && isWanted(record))
        .map((record) => [record.lnid, record]),
    );

  return {
    /** Resolves once the stored records have been read. That begins when somebody first asks for it. */
    get loading(): Promise<void> {
      return stored.whenLoaded();
    },

    /** Hands out the store's own records. Without a sort no order is promised. */
    queryNetwork: (query?: Query): NetworkRecord[] => queryRecords(shownNetworks(), query),

    /** Replaces a record with the same `lnid`. */
    createNetwork: async (record: NetworkRecord): Promise<NetworkRecord> => {
      stored.replace(record);
      await commit([record]);
      return record;
    },

    /** Does nothing if the network is gone: an open screen must not bring it back. */
    updateNetwork: async (record: Fields): Promise<void> => {
      if (merge(record)) await commit([record]);
    },

    upsertNetwork: (record: NetworkRecord): Promise<void> => {
      upsert(record);
      return commit([record]);
    },

    /** Sets the given fields and leaves the others; `flushDb` stores and announces them. The flag has no effect. */
    upsertNetworkInMem: (record: Fields, _flag?: boolean): void => upsert(record),

    /** Tells the screens that records have changed. `flushDb` also stores them. */
    announce,

    /** Writes all records that have changed. Calls during a write share the next one. */
    flushDb: (): Promise<void> => {
      announce();
      nextFlush ??= flush.then(() => {
        nextFlush = undefined;
        flush = write();
        return flush;
      });
      return nextFlush;
    },

    /** Resolves once the last `flushDb` has stored its records. */
    flushed: (): Promise<void> => nextFlush ?? flush,

    deleteNetwork: (lnid: string): Promise<void> => removeAll([lnid]),

    batchDeleteNetworks: (gone: { lnid: string }[]): Promise<void> => removeAll(gone.map(({ lnid }) => lnid)),

    clearNetworks: (): Promise<void> => {
      stored.removeAll();
      return commit();
    },

    /** Adds networks that the cloud kept for this account. Replaces records with the same `lnid`. */
    importNetworks: (list: NetworkRecord[] | null | undefined): Promise<void> => {
      const givenNetworks = (Array.isArray(list) ? list : []).filter(
        (record) => typeof record?.lnid === 'string' && record.lnid,
      );
      for (const record of givenNetworks) stored.replace(record);
      return commit(givenNetworks);
    },

    /**
     * Shows only networks for which `isOwn` returns true. The others are hidden until their owner signs in again, or
     * until the present user gets a network with the same id.
     */
    showTo: async (isOwn: (record: NetworkRecord) => boolean): Promise<void> => {
      const changedNetworks = [...records.values()].filter((record) => isOwn(record) === !!record.isPutAway);
      for (const record of changedNetworks) record.isPutAway = !record.isPutAway || undefined;
      if (changedNetworks.length) await commit(changedNetworks);
    },

    /** The ids of all networks, also of hidden ones. */
    knownLnids: (): Set<string> => new Set(records.keys()),

    /**
     * Returns false while some of the network's passwords can't be read. It must not go to the cloud or a device
     * without them.
     */
    isUnlocked: ({ lnid }: { lnid: string }): boolean => {
      const record = records.get(lnid);
      return !record || (stored.isSecretsOpen(record) && !stored.isWifiLost(record));
    },

    /** Whether stored Wi-Fi passwords are lost for good. They have to be set again, or read from the devices. */
    isWifiLost: ({ lnid }: { lnid: string }): boolean => {
      const record = records.get(lnid);
      return !!record && stored.isWifiLost(record);
    },

    /**
     * Whether the phone has refused to store the network or its passwords: they are lost if the application ends now.
     * `flushDb` tries again.
     */
    isRefused: ({ lnid }: { lnid: string }): boolean => {
      const record = records.get(lnid);
      return !!record && stored.isRefused(record);
    },

    /**
     * Whether the phone has refused to store the network's last change, even its removal: it is undone if the
     * application ends now.
     */
    isOutdated: stored.isOutdated,

    getNetworkCount: (): number => shownNetworks().length,

    hasUnSyncNetwork: (): boolean => shownNetworks().some((record) => record.syncNimboStatus === 'NOSYNC'),

    /** The tenant's own networks in that state, by `lnid`. */
    networkListToMap: (tenantId: number, status: SyncStatus): Map<string, NetworkRecord> =>
      networksInState(status, (record) => record.tenantId === tenantId && !record.isShared),

    /** The shared networks in that state, by `lnid`. */
    networkListShareToMap: (status: SyncStatus): Map<string, NetworkRecord> =>
      networksInState(status, (record) => record.isShared === true),

    /** "change" comes once for each operation or flush that may have changed records. */
    addListener: (_event: 'change', listener: () => void) => {
      listeners.add(listener);
      return { remove: () => void listeners.delete(listener) };
    },
  };
};
