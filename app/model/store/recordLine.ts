import type { NetworkRecord } from './NetworkRecord';

// A stored record is a line of three parts: what may lie open, its sealed secrets, and where its Wi-Fi passwords belong.
// The last one tells which are missing when the second can't be opened any more, or never was written.

/** The secrets of a record. */
export type Kept = {
  /** As they were sealed, the newest first and parted by blanks where the record has several lines. */
  text: string;
  /** As they were before; undefined while nobody has opened them. */
  secrets?: string;
  /** Where the Wi-Fi passwords belong, such as "ssidList.0.password". */
  places: string[];
  /** Those places whose password was set anew while nothing could be sealed: the sealed one is not theirs. */
  outdated: string[];
};

export const toKept = (text: string, places: string[], outdated: string[]): Kept => ({
  ...{ text, places, outdated },
  ...(text ? {} : { secrets: '' }),
});

/** What several lines of one record hold. */
export const together = (all: Kept[]): Kept =>
  toKept(
    all.flatMap(({ text }) => text || []).join(' '),
    [...new Set(all.flatMap(({ places }) => places))],
    all.flatMap(({ outdated }) => outdated),
  );

const OUTDATED_MARK = '!';

export const toLine = (open: string, { text, places, outdated }: Kept): string => {
  const marked = places.map((place) => (outdated.includes(place) ? OUTDATED_MARK + place : place));
  return [open, text, marked.join()].join('\t');
};

/** Fails when the line is damaged. */
export const fromLine = (line: string): { record: NetworkRecord; kept: Kept } => {
  const [open = '', text = '', last = ''] = line.split('\t');
  const marked = last.split(',').filter(Boolean);
  const outdated = marked
    .filter((place) => place.startsWith(OUTDATED_MARK))
    .map((place) => place.slice(OUTDATED_MARK.length));
  const places = marked.map((place) => place.replace(OUTDATED_MARK, ''));
  const record = JSON.parse(open);
  if (!record?.lnid) throw new Error('no network');
  return { record, kept: toKept(text, places, outdated) };
};
