import type { NetworkRecord } from './NetworkRecord';

/** Fields that every synchronisation changes. They are stored apart, so that the records needn't be written again. */
const FIELDS = ['syncNimboTime', 'lastAccessTime', 'staCount', 'upRate', 'downRate'] as const;

export const WITHOUT_FREQUENT_FIELDS: Partial<NetworkRecord> = Object.fromEntries(
  FIELDS.map((field) => [field, undefined]),
);

/** Returns a text with a line for each network: its id and the values of these fields. */
export const toFrequentText = (networks: NetworkRecord[]): string =>
  networks.map((network) => JSON.stringify([network.lnid, ...FIELDS.map((field) => network[field])])).join('\n');

const parseLines = (text: string): [lnid: string, ...values: unknown[]][] => {
  try {
    return JSON.parse(`[${text.replaceAll('\n', ',')}]`);
  } catch (error) {
    console.error('the times of the last synchronisation are damaged:', error);
    return [];
  }
};

/** Returns a function that sets these fields of a network to their values in the text. A hidden network has its own. */
export const frequentFieldsIn = (text: string) => {
  const linesByLnid = new Map(parseLines(text).map((line) => [line[0], line]));
  return (network: NetworkRecord): void => {
    const line = linesByLnid.get(network.lnid);
    if (!line || network.isPutAway) return;
    FIELDS.forEach((field, index) => {
      const value = line[index + 1];
      if (typeof value === 'number') network[field] = value;
    });
  };
};
