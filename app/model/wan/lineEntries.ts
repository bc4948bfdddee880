import type { FlowControl } from '#/services/device/flowControl';
import type { LineBalancing } from '#/services/device/lineBalancing';

// What gateways and the cloud keep with an entry for each Internet line: how fast it is, and its share of the traffic.

type Band = NonNullable<FlowControl['list']>[number];

/** "", "1", "2" … behind the name of a line. */
export const lineNumber = (index: number) => `${index || ''}`;

/** The first line's bridge is "br-wan", on some gateways "br-wan0". */
const lineOf = (name: string) =>
  name
    .replace(/^br-/, '')
    .replace(/(\D)0$/, '$1')
    .toLowerCase();

export const isSameLine = (name: string, otherName: string) => lineOf(name) === lineOf(otherName);

/** Returns an entry for each line: the one among `knownItems`, or what `newEntryFor` makes of the line's name. */
export const entriesOf = <E>(
  lines: string[],
  knownItems: E[],
  nameOf: (entry: E) => string,
  newEntryFor: (line: string) => E,
): E[] => lines.map((line) => knownItems.find((entry) => isSameLine(nameOf(entry), line)) ?? newEntryFor(line));

/** Returns the bandwidths of `count` lines. One that the gateway doesn't know yet counts as the fastest. */
export const bandsOf = (count: number, knownBands: Band[] = []): Band[] => {
  const lines = Array.from({ length: count }, (_, index) => `br-wan${lineNumber(index)}`);
  const newEntryFor = (ifname: string) => ({ ifname, uploadBand: '1000', downloadBand: '1000' });
  return entriesOf(lines, knownBands, ({ ifname }) => ifname, newEntryFor);
};

/** Returns the share of each line as the gateway keeps it: older ones have no list. */
export const weightsFor = ({ weight_list, wan }: LineBalancing, weights: (number | string)[]): LineBalancing => {
  const rows = weights.map((weight, index) => ({ ifname: `wan${lineNumber(index)}`, w: Number(weight) }));
  if (weight_list || wan === undefined) return { weight_list: rows };
  return Object.fromEntries(rows.map(({ ifname, w }) => [ifname, `${w}`]));
};
