import type { NetworkRecord } from './NetworkRecord';

// A stored record is a line of three parts: its fields without secrets, its sealed secrets, and the places of its Wi-Fi
// passwords. The places tell which passwords are missing if the secrets can't be opened any more, or were never
// written.

/** The secrets of a record. */
export type Kept = {
  /** The sealed secrets. If the record has several lines, the newest come first, separated by blanks. */
  text: string;
  /** The secrets in plain text; undefined until they have been opened. */
  secrets?: string;
  /** Where the Wi-Fi passwords belong, such as "ssidList.0.password". */
  places: string[];
  /** Places whose password has changed while nothing could be sealed: the sealed one is out of date. */
  outdated: string[];
};

export const toKept = (text: string, places: string[], outdated: string[]): Kept => ({
  text,
  places,
  outdated,
  ...(text ? {} : { secrets: '' }),
});

/** Joins the secrets from several lines of one record. */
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

/** Throws if the line is damaged. */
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
