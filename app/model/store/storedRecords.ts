import { commonDelay, forEachInTurns } from '#/core/helpers/time';
import type { Vault } from '#/core/storage/secrets';
import { untilDone } from '#/core/storage/untilDone';
import { CHUNK_SIZE, createLineChunks, type LineStorage } from './lineChunks';
import type { NetworkRecord } from './NetworkRecord';
import { fromLine, together, toKept } from './recordLine';
import { splitSecrets } from './recordSecrets';
import { createRemovals } from './removals';
import { createSealedSecrets } from './sealedSecrets';

/** How many records are written before other writes get their turn: whole chunks, so that none is written twice. */
const BATCH = 8 * CHUNK_SIZE;

/** What every synchronisation changes rests in lines of its own, so that it does not write the networks anew. */
const PULSE = ['syncNimboTime', 'lastAccessTime', 'staCount', 'upRate', 'downRate'] as const;
const WITHOUT_PULSE = Object.fromEntries(PULSE.map((field) => [field, undefined]));

const setPulse = (record: NetworkRecord, pulse: unknown[] = []) => {
  for (const [i, field] of PULSE.entries()) if (typeof pulse[i] === 'number') record[field] = pulse[i] as number;
};

type Version = ReturnType<typeof fromLine> & { since: number };

/** The records in memory and their lines in storage. `announce` is called when records have come from there. */
export const createStoredRecords = (storage: LineStorage, openVault: () => Promise<Vault>, announce: () => void) => {
  const records = new Map<string, NetworkRecord>();
  const lines = createLineChunks(storage, 'networks:');
  const pulses = createLineChunks(storage, 'networkPulses:');
  /** Records to be written again later, as when the key to their secrets cannot be read. */
  const waiting = new Set<string>();
  const secrets = createSealedSecrets((lnid) => void waiting.add(lnid));
  const removals = createRemovals(lines);
  const lastPulses = new Map<string, { pulse: unknown[]; since: number }>();

  const forget = (lnid: string) => {
    records.delete(lnid);
    secrets.remove(lnid);
    waiting.delete(lnid);
    pulses.remove(lnid);
  };

  const findVault = () => openVault().catch((error) => void console.log('secrets of networks stay closed:', error));

  /** Takes over what was stored of a record. What was written last holds, be it stored or here since `sinceHere`. */
  const takeOver = (lnid: string, stored: Version[], sinceHere: number | undefined, vault: Vault | undefined) => {
    const here = records.get(lnid);
    const versions = stored.filter((one) => !removals.isVoid(lnid, one.since));
    if (!versions.length && !here) {
      forget(lnid);
      return removals.drop(lnid);
    }
    // Its other lines go when it is written.
    if (here || lines.hasOlder(lnid)) waiting.add(lnid);
    if (!versions.length) return;
    if (here) {
      const since = sinceHere ?? Number.POSITIVE_INFINITY;
      const isNewest = versions.every((one) => one.since <= since);
      // Its secrets must not hide newer ones, and are among the sealed ones.
      const record = isNewest ? { ...here } : JSON.parse(splitSecrets(here).open);
      if (!isNewest) for (const field of Object.keys(here)) delete here[field as keyof NetworkRecord];
      versions.push({ record, kept: secrets.get(lnid) ?? toKept('', [], []), since });
    }
    versions.sort((a, b) => b.since - a.since);
    const [newest] = versions as [Version, ...Version[]];
    const record = here ?? newest.record;
    if (versions.length > 1) Object.assign(record, ...versions.map((one) => ({ ...one.record })).reverse());
    if (!here) setPulse(record, lastPulses.get(lnid)?.pulse);
    secrets.set(lnid, versions.length > 1 ? together(versions.map(({ kept }) => kept)) : newest.kept);
    secrets.unlock(record, vault);
    records.set(lnid, record);
  };

  /** Reads what has not been read yet. */
  const load = async () => {
    const vault = await findVault();
    const found = new Map<string, { stored: Version[]; sinceHere: number | undefined }>();
    await pulses.load((line, since) => {
      const [lnid, ...pulse] = JSON.parse(line);
      if ((lastPulses.get(lnid)?.since ?? -1) < since) lastPulses.set(lnid, { pulse, since });
      return lnid;
    });
    await lines.load((text, since) => {
      const { gone, line } = removals.read(text, since);
      const stored = line ? [{ ...fromLine(line), since }] : [];
      const lnid = gone ?? (stored[0] as Version).record.lnid;
      const { sinceHere, ...known } = found.get(lnid) ?? { stored: [], sinceHere: lines.since(lnid) };
      found.set(lnid, { stored: [...known.stored, ...stored], sinceHere });
      return lnid;
    });
    await forEachInTurns(found, ([lnid, { stored, sinceHere }]) => takeOver(lnid, stored, sinceHere, vault));
    removals.settle();
    if (lines.isRead()) lastPulses.clear();
    if (found.size) announce();
  };

  /** Brings the record's lines up to date. Whatever stands in a record must not keep the others from being written. */
  const renew = (lnid: string, vault: Vault | undefined) => {
    const record = records.get(lnid);
    if (!record) return;
    try {
      secrets.unlock(record, vault);
      lines.set(lnid, removals.toStored(lnid, secrets.toLine({ ...record, ...WITHOUT_PULSE }, vault)));
      pulses.set(lnid, JSON.stringify([lnid, ...PULSE.map((field) => record[field])]));
    } catch (error) {
      console.error(`network ${lnid} cannot be stored:`, error);
    }
  };

  const isSettled = () => lines.isSettled() && pulses.isSettled() && !waiting.size;

  const settle = untilDone(async () => {
    if (!lines.isRead() || !pulses.isRead()) {
      turn = turn.then(tryToLoad);
      await turn;
    }
    const lnids = [...waiting];
    waiting.clear();
    await write(lnids);
    announce();
  }, isSettled);

  const writeBatch = async (lnids: string[], vault: Vault | undefined) => {
    await forEachInTurns(lnids, (lnid) => renew(lnid, vault));
    try {
      // These first: lines of an earlier version still hold what has its own place now.
      await pulses.save();
      await lines.save();
    } catch (error) {
      console.error('the networks cannot be written:', error);
    }
    if (!isSettled()) settle();
  };

  const tryToLoad = () => load().catch((error) => console.error('the stored networks cannot be read:', error));
  const loading = tryToLoad();
  let turn: Promise<void> = loading;
  void loading.then(() => isSettled() || settle());

  /** Writes the removals and those of the records that differ from what is stored. */
  const write = async (lnids: string[]): Promise<void> => {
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
      // As long again belongs to the others: a synchronisation, above all, would wait and hold up the screens.
      await commonDelay(Date.now() - began);
    }
  };

  const remove = (lnid: string): void => {
    forget(lnid);
    removals.remove(lnid);
  };

  const replace = (record: NetworkRecord): void => {
    secrets.remove(record.lnid);
    records.set(record.lnid, record);
    removals.replace(record.lnid);
  };

  return {
    records,
    /** Settled once the stored records are here. */
    loading,
    write,

    remove,
    replace,

    /** Also what has not been read yet. */
    removeAll: (): void => {
      removals.removeUnread();
      for (const lnid of [...records.keys()]) remove(lnid);
    },

    /** Gives the record another id. Its secrets go along, also those that can't be read now. */
    move: (record: NetworkRecord, lnid: string): void => {
      const before = record.lnid;
      const kept = secrets.get(before);
      record.lnid = lnid;
      replace(record);
      if (kept) secrets.set(lnid, kept);
      // First there, then gone here: the application may end in between.
      renew(lnid, undefined);
      remove(before);
    },

    isSecretsOpen: secrets.isOpen,
    isWifiLost: (lnid: string): boolean => {
      const record = records.get(lnid);
      return !!record && secrets.isWifiLost(record);
    },
  };
};
