import type { NetworkRecord } from './NetworkRecord';

type Sort = ((a: NetworkRecord, b: NetworkRecord) => number) | { [field in keyof NetworkRecord]?: 1 | -1 };
export type Query = { filter?: (record: NetworkRecord) => unknown; sort?: Sort };

const comparison = (sort: Sort) => {
  if (typeof sort === 'function') return sort;
  const [field, direction] = Object.entries(sort)[0] as [keyof NetworkRecord, 1 | -1];
  return ({ [field]: a }: NetworkRecord, { [field]: b }: NetworkRecord) => {
    if (a === b) return 0;
    // Records without the field come before the lowest.
    return a == null || (b != null && a < b) ? -direction : direction;
  };
};

export const queryRecords = (records: Iterable<NetworkRecord>, { filter, sort }: Query = {}): NetworkRecord[] => {
  const allNetworks = [...records];
  const result = filter ? allNetworks.filter(filter) : allNetworks;
  return sort ? result.sort(comparison(sort)) : result;
};
