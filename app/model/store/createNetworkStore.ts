import { commonDelay } from '#/core/helpers/time';
import type { Vault } from '#/core/storage/secrets';
import { CHUNK_SIZE, createLineChunks, type LineStorage } from './lineChunks';
import type { NetworkRecord, SyncStatus } from './NetworkRecord';
import { joinSecrets, splitSecrets } from './recordSecrets';

/** How many records are compared and written before others get their turn: whole chunks, so that none is written twice. */
const BATCH = 2 * CHUNK_SIZE;
const RETRY_MS = 5000;

type Fields = Partial<NetworkRecord> & { lnid: string };
type Sort = ((a: NetworkRecord, b: NetworkRecord) => number) | { [field in keyof NetworkRecord]?: 1 | -1 };
type Query = { filter?: (record: NetworkRecord) => unknown; sort?: Sort };

const comparison = (sort: Sort) => {
  if (typeof sort === 'function') return sort;
  const [field, direction] = Object.entries(sort)[0] as [keyof NetworkRecord, 1 | -1];
  return ({ [field]: a }: NetworkRecord, { [field]: b }: NetworkRecord) => {
    if (a === b) return 0;
    // Records without the field come before the lowest.
    return a == null || (b != null && a < b) ? -direction : direction;
  };
};

export const createNetworkStore = (storage: LineStorage, openVault: () => Promise<Vault>) => {
  const records = new Map<string, NetworkRecord>();
  const listeners = new Set<() => void>();
  /** Changed in memory only; the next flush writes these first. */
  const changed = new Set<string>();
  const lines = createLineChunks(storage, 'networks:');
  /** What was last written of each record: its open text, its secrets, and these as they were sealed. */
  const written = new Map<string, { open: string; secrets: string; sealed: string }>();
  /** What was removed before the stored records were read. */
  let removedEarly: Set<string> | 'all' | undefined = new Set();

  const announce = () => {
    for (const listener of [...listeners]) listener();
  };

  const remove = (lnid: string) => {
    records.delete(lnid);
    written.delete(lnid);
    lines.remove(lnid);
    if (removedEarly instanceof Set) removedEarly.add(lnid);
  };

  const load = async () => {
    const vault = await openVault();
    const found = new Map<string, NetworkRecord>();
    await lines.load((line) => {
      const end = line.indexOf('\t');
      const open = line.slice(0, end);
      const sealed = line.slice(end + 1);
      try {
        const secrets = (sealed && vault.unseal(sealed)) || '';
        const record = joinSecrets<NetworkRecord>(open, secrets);
        written.set(record.lnid, { open, secrets, sealed });
        const known = found.get(record.lnid);
        if (known) Object.assign(known, record);
        else found.set(record.lnid, record);
        return record.lnid;
      } catch (error) {
        console.error('a stored network cannot be read:', error);
      }
    });
    const removed = removedEarly;
    removedEarly = undefined;
    for (const [lnid, record] of found) {
      if (records.has(lnid)) continue;
      if (removed === 'all' || removed?.has(lnid)) remove(lnid);
      else records.set(lnid, record);
    }
    if (found.size) announce();
  };

  const loading = load().catch((error) => console.error('the stored networks cannot be read:', error));

  /** Brings the record's line up to date. Whatever stands in a record must not keep the others from being written. */
  const renew = (lnid: string, vault: Vault) => {
    const record = records.get(lnid);
    if (!record) return;
    try {
      const last = written.get(lnid);
      const { open, secrets } = splitSecrets(record);
      if (open === last?.open && secrets === last.secrets) return;
      let kept = { secrets: '', sealed: '', ...last };
      // Secrets that could not be read stay in storage until there are new ones, and a key that lasts to seal these.
      if (secrets !== kept.secrets && !vault.isPassing) kept = { secrets, sealed: secrets && vault.seal(secrets) };
      written.set(lnid, { ...kept, open });
      lines.set(lnid, `${open}\t${kept.sealed}`);
    } catch (error) {
      console.error(`network ${lnid} cannot be stored:`, error);
    }
  };

  let turn: Promise<void> = loading;
  let retry: ReturnType<typeof setTimeout> | undefined;

  const writeBatch = async (lnids: string[]) => {
    const vault = await openVault();
    for (const lnid of lnids) renew(lnid, vault);
    clearTimeout(retry);
    try {
      await lines.save();
    } catch (error) {
      console.error('the networks cannot be written:', error);
      retry = setTimeout(() => void write([]), RETRY_MS);
    }
  };

  /** Writes the removals and those of the records that differ from what is stored. */
  const write = async (lnids: string[]) => {
    for (let i = 0; ; i += BATCH) {
      const batch = lnids.slice(i, i + BATCH);
      let began = 0;
      turn = turn.then(() => {
        began = Date.now();
        return writeBatch(batch);
      });
      await turn;
      if (i + BATCH >= lnids.length) return;
      await commonDelay(Date.now() - began);
    }
  };

  let sweep: Promise<void> = loading;
  let nextSweep: Promise<void> | undefined;

  const merge = (record: Fields): boolean => {
    const stored = records.get(record.lnid);
    if (stored && stored !== record) Object.assign(stored, record);
    return !!stored;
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
    for (const lnid of lnids) remove(lnid);
    return commit();
  };

  const inState = (status: SyncStatus, belongs: (record: NetworkRecord) => boolean) =>
    new Map([...records].filter(([, record]) => record.syncNimboStatus === status && belongs(record)));

  return {
    /** Settled once the stored records are here. */
    loading,

    /** Hands out the store's own records. Without a sort no order is promised. */
    queryNetwork: ({ filter, sort }: Query = {}): NetworkRecord[] => {
      const all = [...records.values()];
      const result = filter ? all.filter(filter) : all;
      return sort ? result.sort(comparison(sort)) : result;
    },

    /** A record with the same `lnid` is replaced. */
    createNetwork: async (record: NetworkRecord): Promise<NetworkRecord> => {
      records.set(record.lnid, record);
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
      if (removedEarly) removedEarly = 'all';
      return removeAll([...records.keys()]);
    },

    /** Takes what the cloud kept for this account; a record with a known `lnid` is replaced. */
    importNetworks: (list: NetworkRecord[] | null | undefined): Promise<void> => {
      const given = (Array.isArray(list) ? list : []).filter(
        (record) => typeof record?.lnid === 'string' && record.lnid,
      );
      for (const record of given) records.set(record.lnid, record);
      return commit(given.map(({ lnid }) => lnid));
    },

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
