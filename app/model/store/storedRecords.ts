import { commonDelay, forEachInTurns } from '#/core/helpers/time';
import type { Vault } from '#/core/storage/secrets';
import { untilDone } from '#/core/storage/untilDone';
import type { TextStorage } from '#/platform/storage/types';
import type { NetworkRecord } from './NetworkRecord';
import { pulseOf, setPulse, WITHOUT_PULSE } from './pulse';
import { fromLine, type Kept, together } from './recordLine';
import { createSealedSecrets } from './sealedSecrets';
import { isMarked, markOf } from './settled';

// The networks are spread over a fixed number of places. Each place is a text with a line for each record. A network's
// id decides its place, so each change of a record is one write of one text: it succeeds, or nothing changes. Many
// records share a place, so that thousands are quickly read and written.
//
// After each start a place is written under a new key, and its older texts are deleted only then. A text that can't be
// read stays. The new one then begins with a list of the networks whose older lines no longer count.

const PLACES = 64;
const PLACES_PER_TURN = 8;

/** Followed by the place and the number of its text, such as "7:1". */
const TEXT_KEY_PREFIX = 'networks:at:';
const PULSE_KEY_PREFIX = 'networkPulses:at:';

const ALL_NETWORKS = '*';

type RecordStore = {
  /** The records of this place with their lines. A line is empty until it is first written. */
  lines: Map<NetworkRecord, string>;
  pulses: Map<NetworkRecord, string>;
  /** Marks of the networks whose unread lines no longer count. */
  settled: Set<string>;
  /** Keys of the texts that were stored here at the start and have not been read yet, newest first. */
  unread: string[];
  /** Keys of the older texts that are still stored. */
  older: string[];
  /** The key to write to. Undefined until the stored keys have been read: nothing can be written before. */
  key?: string;
};

type Stored = { record: NetworkRecord; kept: Kept; line?: string; pulse?: string };

const numberOf = (lnid: string): number => {
  let sum = 0;
  for (let i = 0; i < lnid.length; i++) sum = (31 * sum + lnid.charCodeAt(i)) % 65521;
  return sum % PLACES;
};

/** The same network of the same owner. */
const isSame = (a: NetworkRecord, b: NetworkRecord): boolean =>
  a.lnid === b.lnid && (!a.nimboUserId || !b.nimboUserId || a.nimboUserId === b.nimboUserId);

/** Whether everything that counts has been read. */
const isWhole = ({ settled }: RecordStore): boolean => settled.has(ALL_NETWORKS);

const toText = (lines: Map<NetworkRecord, string>): string => [...lines.values()].filter(Boolean).join('\n');

/** Reads each line of a text, and skips damaged ones. */
const fromText = <T>(text: string, read: (line: string) => T): T[] =>
  text.split('\n').flatMap((line) => {
    try {
      return line ? [read(line)] : [];
    } catch (error) {
      console.error('a line of the stored networks is damaged:', error);
      return [];
    }
  });

/**
 * Keeps the records in memory and in storage. Calls `announce` when stored records have been read, or the phone has
 * refused some.
 */
export const createStoredRecords = (storage: TextStorage, openVault: () => Promise<Vault>, announce: () => void) => {
  /** The records that aren't hidden. */
  const records = new Map<string, NetworkRecord>();
  const places = Array.from(
    { length: PLACES },
    (): RecordStore => ({ lines: new Map(), pulses: new Map(), settled: new Set(), unread: [], older: [] }),
  );
  const placeOf = ({ lnid }: { lnid: string }) => places[numberOf(lnid)] as RecordStore;
  const byPlace = (all: Iterable<NetworkRecord>): NetworkRecord[][] => {
    const groups = new Map<RecordStore, NetworkRecord[]>();
    for (const record of all) {
      const recordStore = placeOf(record);
      const group = groups.get(recordStore);
      if (group) group.push(record);
      else groups.set(recordStore, [record]);
    }
    return [...groups.values()];
  };
  /** Places whose records differ from their stored text. */
  const stale = new Set<RecordStore>();
  const stalePulses = new Set<RecordStore>();
  /** Places that the phone refused to store when they were last written. */
  const refused = new Set<RecordStore>();
  /** Records to be written again later, as when the key to their secrets cannot be read. */
  const waiting = new Set<NetworkRecord>();
  const secrets = createSealedSecrets((record) => void waiting.add(record));

  const findVault = () => openVault().catch((error) => void console.log('secrets of networks stay closed:', error));

  const add = (record: NetworkRecord) => {
    if (!record.isPutAway) records.set(record.lnid, record);
    const { lines } = placeOf(record);
    if (!lines.has(record)) lines.set(record, '');
  };

  const drop = (record: NetworkRecord) => {
    const recordStore = placeOf(record);
    if (records.get(record.lnid) === record) records.delete(record.lnid);
    recordStore.lines.delete(record);
    stale.add(recordStore);
    if (recordStore.pulses.delete(record)) stalePulses.add(recordStore);
  };

  /** Removes a record. Marks the caller's `network`, too, which may name another owner. */
  const remove = (network: Pick<NetworkRecord, 'lnid' | 'nimboUserId'>) => {
    const record = records.get(network.lnid);
    if (record) drop(record);
    const recordStore = placeOf(network);
    if (isWhole(recordStore)) return;
    for (const otherNetwork of [network, record ?? network]) recordStore.settled.add(markOf(otherNetwork));
    stale.add(recordStore);
  };

  /** Brings the record's lines up to date. A record that can't be stored must not keep the others from being written. */
  const renew = (record: NetworkRecord, vault: Vault | undefined) => {
    const recordStore = placeOf(record);
    const { lines, pulses } = recordStore;
    waiting.delete(record);
    if (!lines.has(record)) return;
    try {
      secrets.unlock(record, vault);
      const line = secrets.toLine(record, record.isPutAway ? {} : WITHOUT_PULSE, vault);
      const pulse = record.isPutAway ? '' : pulseOf(record);
      if (lines.get(record) !== line) stale.add(recordStore);
      if (pulses.get(record) !== pulse) stalePulses.add(recordStore);
      lines.set(record, line);
      pulses.set(record, pulse);
    } catch (error) {
      console.error(`network ${record.lnid} cannot be stored:`, error);
    }
  };

  /** Adds the stored records of a place. Records that are already in memory are newer. */
  const takeOver = (recordStore: RecordStore, stored: Stored[], vault: Vault | undefined) => {
    const before = [...recordStore.lines.keys()];
    const isWanted = (record: NetworkRecord) => !isWhole(recordStore) && !isMarked(recordStore.settled, record);
    for (const { record, kept, line = '', pulse = '' } of stored.filter((one) => isWanted(one.record))) {
      const { isPutAway, ...fields } = record;
      const storedNetwork = before.find((network) => isSame(network, record));
      if (storedNetwork) {
        Object.assign(storedNetwork, { ...fields, ...storedNetwork });
        secrets.set(storedNetwork, together([secrets.get(storedNetwork), kept]));
      } else {
        // Another user may have a network with that id by now.
        if (records.has(record.lnid)) record.isPutAway = true;
        secrets.set(record, kept);
        secrets.unlock(record, vault);
        add(record);
        recordStore.lines.set(record, line);
        recordStore.pulses.set(record, pulse);
      }
      if (storedNetwork || !line || record.isPutAway !== isPutAway) renew(storedNetwork ?? record, vault);
    }
  };

  /** Finds the keys of all stored texts. */
  const look = async () => {
    if (places[0]?.key) return;
    const keys = await storage.getAllKeys();
    const textNumber = (key: string) => Number(key.split(':').at(-1));
    for (const [number, recordStore] of places.entries()) {
      const prefix = `${TEXT_KEY_PREFIX}${number}:`;
      recordStore.unread = keys.filter((key) => key.startsWith(prefix)).sort((a, b) => textNumber(b) - textNumber(a));
      recordStore.older = [...recordStore.unread];
      recordStore.key = `${prefix}${textNumber(recordStore.unread[0] ?? '0') + 1}`;
    }
  };

  /** Reads the unread texts of a place. Throws if one can't be read now. */
  const readPlace = async (recordStore: RecordStore, number: number, vault: Vault | undefined) => {
    const { unread, settled, older } = recordStore;
    const pulseText = unread.length ? await storage.getItem(PULSE_KEY_PREFIX + number).catch(() => null) : null;
    const pulses = new Map(fromText(pulseText ?? '', (line) => [JSON.parse(line)[0] as string, line]));
    const toStored = (line: string): Stored => {
      const { record, kept } = fromLine(line);
      const pulse = record.isPutAway ? undefined : pulses.get(record.lnid);
      setPulse(record, pulse);
      return { record, kept, line, pulse };
    };
    while (unread[0] && !isWhole(recordStore)) {
      const text = (await storage.getItem(unread[0])) ?? '[]';
      const [head = ''] = /^\[[^\n]*/.exec(text) ?? [];
      takeOver(recordStore, fromText(text.slice(head.length), toStored), vault);
      for (const mark of head ? fromText<string[]>(head, JSON.parse).flat() : [ALL_NETWORKS]) settled.add(mark);
      unread.shift();
    }
    settled.add(ALL_NETWORKS);
    if (older.length > 1) stale.add(recordStore);
  };

  /** Reads what has not been read yet. */
  const load = async () => {
    const vault = await findVault();
    await look();
    const { size } = records;
    for (const [number, recordStore] of places.entries()) {
      if (isWhole(recordStore)) continue;
      await readPlace(recordStore, number, vault).catch((error) =>
        console.error(`place ${number} of the networks cannot be read:`, error),
      );
    }
    if (records.size !== size) announce();
  };

  const writePlace = async (recordStore: RecordStore) => {
    const { key, older, unread, lines, settled } = recordStore;
    let isRefused = true;
    stale.delete(recordStore);
    try {
      if (!key) throw new Error('the storage has not been read yet');
      const isOver = isWhole(recordStore);
      await storage.setItem(key, `${isOver ? '' : `${JSON.stringify([...settled])}\n`}${toText(lines)}`);
      isRefused = false;
      // The new text holds everything that has been read.
      for (const one of older.filter((text) => isOver || !unread.includes(text))) {
        await storage.removeItem(one);
        older.splice(older.indexOf(one), 1);
      }
    } catch (error) {
      stale.add(recordStore);
      console.error('networks cannot be written:', error);
    }
    if (isRefused === refused.has(recordStore)) return;
    if (isRefused) refused.add(recordStore);
    else refused.delete(recordStore);
    announce();
  };

  const writePulses = async (recordStore: RecordStore) => {
    stalePulses.delete(recordStore);
    try {
      await storage.setItem(PULSE_KEY_PREFIX + places.indexOf(recordStore), toText(recordStore.pulses));
    } catch (error) {
      stalePulses.add(recordStore);
      console.error('what is new of networks cannot be written:', error);
    }
  };

  /** Writes all places at once: one after the other, they would mostly wait. */
  const writeAll = async (due: Set<RecordStore>, write: (recordStore: RecordStore) => Promise<void>) => {
    const writes: Promise<void>[] = [];
    await forEachInTurns([...due], (recordStore) => void writes.push(write(recordStore)));
    await Promise.all(writes);
  };

  const save = async () => {
    await writeAll(stalePulses, writePulses);
    await writeAll(stale, writePlace);
  };

  const isSettled = () => !stale.size && !stalePulses.size && !waiting.size && places.every(isWhole);

  const settle = untilDone(async () => {
    if (!places.every(isWhole)) {
      turn = turn.then(tryToLoad);
      await turn;
    }
    await write(waiting);
    announce();
  }, isSettled);

  const writeBatch = async (due: NetworkRecord[], vault: Vault | undefined) => {
    const { size } = waiting;
    await forEachInTurns(due, (record) => renew(record, vault));
    if (waiting.size < size) announce();
    await save();
    if (!isSettled()) settle();
  };

  const tryToLoad = () => load().catch((error) => console.error('the stored networks cannot be read:', error));
  const loading = tryToLoad();
  let turn: Promise<void> = loading;
  void loading.then(() => isSettled() || settle());

  /** Writes removals, and those of the given records that differ from what is stored. */
  const write = async (due: Iterable<NetworkRecord>): Promise<void> => {
    const vault = await findVault();
    const groups = byPlace(due);
    for (let i = 0; ; i += PLACES_PER_TURN) {
      const batch = groups.slice(i, i + PLACES_PER_TURN).flat();
      let began = 0;
      turn = turn.then(() => {
        began = Date.now();
        return writeBatch(batch, vault);
      });
      await turn;
      if (i + PLACES_PER_TURN >= groups.length) return;
      // Give other work as much time as this batch took. Otherwise a synchronisation would wait, and hold up the screens.
      await commonDelay(Date.now() - began);
    }
  };

  return {
    records,
    /** Resolves once the stored records have been read. */
    loading,
    write,
    add,
    remove,

    /** Replaces everything that is known of the network. */
    replace: (record: NetworkRecord): void => {
      const { lines } = placeOf(record);
      const older = records.get(record.lnid);
      const line = older && lines.get(older);
      remove(record);
      secrets.remove(record);
      add(record);
      // Keep the older line until the new one is written: the application may end before that.
      if (line) lines.set(record, line);
    },

    /** Also removes hidden records, and those that have not been read yet. */
    removeAll: (): void => {
      for (const recordStore of places) {
        for (const record of [...recordStore.lines.keys()]) drop(record);
        if (isWhole(recordStore)) continue;
        recordStore.settled.add(ALL_NETWORKS);
        stale.add(recordStore);
      }
    },

    /** All records, also hidden ones. */
    all: (): NetworkRecord[] => places.flatMap(({ lines }) => [...lines.keys()]),

    /** Hides the record. The caller has to write it. */
    putAway: (record: NetworkRecord): void => {
      record.isPutAway = true;
      records.delete(record.lnid);
    },

    bringBack: (record: NetworkRecord): void => {
      delete record.isPutAway;
      // The user may have created the network again meanwhile.
      if (records.has(record.lnid)) drop(record);
      else add(record);
    },

    /** Whether the phone has refused to store the record, or some of its secrets. They are lost if the application ends now. */
    isRefused: (record: NetworkRecord): boolean =>
      refused.has(placeOf(record)) || waiting.has(record) || !placeOf(record).lines.get(record),

    /**
     * Whether the phone has refused to store the last change of the network, even its removal. It is undone if the
     * application ends now.
     */
    isOutdated: (network: { lnid: string }): boolean => refused.has(placeOf(network)),

    isSecretsOpen: secrets.isOpen,
    isWifiLost: secrets.isWifiLost,
  };
};
