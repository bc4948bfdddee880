import { forEachInTurns } from '#/core/helpers/time';
import type { TextStorage } from '#/platform/storage/types';
import type { NetworkRecord } from './NetworkRecord';
import { setPulse } from './pulse';
import { fromLine, type Kept, together } from './recordLine';
import { markOf } from './settled';

// How records were stored before each had a place of its own: as lines in parts of any name. A network could have several
// of them, and others told of its removal. They are only read here; this can go once no phone has such parts any more.

type Version = { record: NetworkRecord; kept: Kept; since: number };

export type Earlier = {
  /** All records could be read. */
  isWhole: boolean;
  /** Marks of all networks of which something is stored there, be it void. */
  marks: Set<string>;
  records: { record: NetworkRecord; kept: Kept }[];
};

const RECORDS = 'networks:';
/** Stands for every record. */
const ALL = '*';

/** `since`: when it was written, in seconds; 0 where nobody noted that. */
const toLine = (stored: string) => {
  const end = /^[[{]/.test(stored) ? -1 : stored.indexOf('\t');
  return { text: stored.slice(end + 1), since: Number.parseInt(stored.slice(0, Math.max(end, 0)), 36) || 0 };
};

/** Who waited for his owner had another id meanwhile. */
const atItsId = ({ lnidInSight, ...record }: NetworkRecord & { lnidInSight?: string }): NetworkRecord =>
  lnidInSight ? { ...record, lnid: lnidInSight, isPutAway: true } : record;

export const readEarlier = async (storage: Pick<TextStorage, 'getItem'>, keys: string[]): Promise<Earlier> => {
  let isWhole = true;
  const forEachLine = async (prefix: string, take: (text: string, since: number) => void) => {
    for (const key of keys.filter((one) => one.startsWith(prefix))) {
      const stored = await storage.getItem(key).catch((error) => {
        isWhole &&= prefix !== RECORDS;
        console.error(`${key} cannot be read:`, error);
      });
      for (const { text, since } of (stored ?? '').split('\n').filter(Boolean).map(toLine)) {
        try {
          take(text, since);
        } catch (error) {
          console.error(`a line of ${key} cannot be read:`, error);
        }
      }
    }
  };

  const pulses = new Map<string, { text: string; since: number }>();
  await forEachLine('networkPulses:', (text, since) => {
    const [id] = JSON.parse(text);
    if ((pulses.get(id)?.since ?? -1) < since) pulses.set(id, { text, since });
  });
  const versions = new Map<string, Version[]>();
  /** Until when the lines of an id are void. */
  const ends = new Map<string, number>();
  await forEachLine(RECORDS, (text, since) => {
    // A removal may stand before the line of a network that was there anew.
    const { removal, line } = /^(?<removal>\[[^\t]*)?\t?(?<line>.*)$/s.exec(text)?.groups ?? {};
    const [gone, end = since] = removal ? (JSON.parse(removal) as [string, number?]) : [];
    if (gone) ends.set(gone, Math.max(ends.get(gone) ?? -1, end));
    if (!line) return;
    const version = { ...fromLine(line), since };
    const { lnid } = version.record;
    versions.set(lnid, [...(versions.get(lnid) ?? []), version]);
  });

  const marks = new Set([...ends.keys()].filter((id) => id !== ALL));
  const records: Earlier['records'] = [];
  await forEachInTurns(versions, ([id, all]) => {
    for (const { record } of all) marks.add(markOf(atItsId(record)));
    const isValid = ({ since }: Version) => since > (ends.get(id) ?? -1) && since >= (ends.get(ALL) ?? -1);
    const valid = all.filter(isValid).sort((a, b) => b.since - a.since);
    const [newest] = valid;
    if (!newest) return;
    const record = atItsId(Object.assign({}, ...valid.map((one) => one.record).reverse()));
    setPulse(record, pulses.get(id)?.text);
    records.push({ record, kept: valid.length > 1 ? together(valid.map((one) => one.kept)) : newest.kept });
  });
  return { isWhole, marks, records };
};
