import { commonDelay } from '#/core/helpers/time';
import type { Vault } from '#/core/storage/secrets';
import { CHUNK_SIZE, createLineChunks, type LineStorage } from './lineChunks';
import type { NetworkRecord, SyncStatus } from './NetworkRecord';
import { joinSecrets, splitSecrets } from './recordSecrets';

/** How many records are compared and written before others get their turn: whole chunks, so that none is written twice. */
const BATCH = 2 * CHUNK_SIZE;
const RETRY_MS = 5000;

/** What every synchronisation changes rests in lines of its own, so that it does not write the networks anew. */
const PULSE = ['syncNimboTime', 'lastAccessTime', 'staCount', 'upRate', 'downRate'] as const;
const WITHOUT_PULSE = Object.fromEntries(PULSE.map((field) => [field, undefined]));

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
  const pulses = createLineChunks(storage, 'networkPulses:');
  /** The secrets of each record as they were sealed, and as they were before; undefined when they can't be opened. */
  const sealed = new Map<string, { text: string; secrets?: string }>();
  /** Records to be written again later, as when the key to their secrets cannot be read. */
  const waiting = new Set<string>();
  /** What was removed before the stored records were read. */
  let removedEarly: Set<string> | 'all' | undefined = new Set();

  const announce = () => {
    for (const listener of [...listeners]) listener();
  };

  const remove = (lnid: string) => {
    records.delete(lnid);
    sealed.delete(lnid);
    waiting.delete(lnid);
    lines.remove(lnid);
    pulses.remove(lnid);
    if (removedEarly instanceof Set) removedEarly.add(lnid);
  };

  const findVault = () => openVault().catch((error) => void console.log('secrets of networks stay closed:', error));

  /** Puts the stored secrets into their record. What has been set since holds. */
  const unlock = (record: NetworkRecord, vault: Vault | undefined) => {
    const kept = sealed.get(record.lnid);
    if (!kept || kept.secrets !== undefined) return;
    const secrets = vault?.unseal(kept.text);
    if (typeof secrets === 'string') {
      joinSecrets(record, secrets);
      kept.secrets = secrets;
    } else if (!vault) {
      waiting.add(record.lnid);
    }
  };

  const load = async () => {
    const vault = await findVault();
    const found = new Map<string, NetworkRecord>();
    const lastPulses = new Map<string, number[]>();
    await pulses.load((line) => {
      const [lnid, ...pulse] = JSON.parse(line);
      lastPulses.set(lnid, pulse);
      return lnid;
    });
    await lines.load((line) => {
      const end = line.indexOf('\t');
      const record: NetworkRecord = JSON.parse(line.slice(0, end));
      const { lnid } = record;
      const text = line.slice(end + 1);
      sealed.set(lnid, text ? { text } : { text, secrets: '' });
      unlock(record, vault);
      const pulse = lastPulses.get(lnid);
      PULSE.forEach((field, i) => {
        if (typeof pulse?.[i] === 'number') record[field] = pulse[i];
      });
      // It has two lines when one of them could not be read for a while.
      const known = found.get(lnid);
      if (known) waiting.add(lnid);
      found.set(lnid, Object.assign(known ?? {}, record));
      return lnid;
    });
    const removed = removedEarly;
    removedEarly = undefined;
    for (const [lnid, record] of found) {
      if (records.has(lnid)) continue;
      if (removed === 'all' || removed?.has(lnid)) remove(lnid);
      else records.set(lnid, record);
    }
    if (found.size) announce();
    if (waiting.size) tryLater();
  };

  /** Brings the record's lines up to date. Whatever stands in a record must not keep the others from being written. */
  const renew = (lnid: string, vault: Vault | undefined) => {
    const record = records.get(lnid);
    if (!record) return;
    try {
      unlock(record, vault);
      const { open, secrets } = splitSecrets({ ...record, ...WITHOUT_PULSE });
      let kept = sealed.get(lnid) ?? { text: '', secrets: '' };
      // What is sealed stays until there are new secrets, and the key to seal these.
      if (secrets !== (kept.secrets ?? '')) {
        if (vault) kept = { text: secrets && vault.seal(secrets), secrets };
        else waiting.add(lnid);
      }
      sealed.set(lnid, kept);
      lines.set(lnid, `${open}\t${kept.text}`);
      pulses.set(lnid, JSON.stringify([lnid, ...PULSE.map((field) => record[field])]));
    } catch (error) {
      console.error(`network ${lnid} cannot be stored:`, error);
    }
  };

  let retry: ReturnType<typeof setTimeout> | undefined;

  const tryLater = () => {
    clearTimeout(retry);
    retry = setTimeout(() => {
      const lnids = [...waiting];
      waiting.clear();
      void write(lnids).then(announce);
    }, RETRY_MS);
  };

  const writeBatch = async (lnids: string[], vault: Vault | undefined) => {
    for (const lnid of lnids) renew(lnid, vault);
    clearTimeout(retry);
    try {
      // These first: lines of an earlier version still hold what has its own place now.
      await pulses.save();
      await lines.save();
      if (waiting.size) tryLater();
    } catch (error) {
      console.error('the networks cannot be written:', error);
      tryLater();
    }
  };

  const loading = load().catch((error) => console.error('the stored networks cannot be read:', error));
  let turn: Promise<void> = loading;

  /** Writes the removals and those of the records that differ from what is stored. */
  const write = async (lnids: string[]) => {
    const vault = await findVault();
    for (let i = 0; ; i += BATCH) {
      const batch = lnids.slice(i, i + BATCH);
      let began = 0;
      turn = turn.then(() => {
        began = Date.now();
        return writeBatch(batch, vault);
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

  const replace = (record: NetworkRecord) => {
    sealed.delete(record.lnid);
    records.set(record.lnid, record);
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
      if (removedEarly) removedEarly = 'all';
      return removeAll([...records.keys()]);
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
    isUnlocked: ({ lnid }: { lnid: string }): boolean => !sealed.has(lnid) || sealed.get(lnid)?.secrets !== undefined,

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
