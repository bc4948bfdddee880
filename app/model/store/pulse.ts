import type { NetworkRecord } from './NetworkRecord';

/** Fields that every synchronisation changes. They are stored apart, so that the records needn't be written again. */
const FIELDS = ['syncNimboTime', 'lastAccessTime', 'staCount', 'upRate', 'downRate'] as const;

export const WITHOUT_PULSE: Partial<NetworkRecord> = Object.fromEntries(FIELDS.map((field) => [field, undefined]));

export const pulseOf = (record: NetworkRecord): string =>
  JSON.stringify([record.lnid, ...FIELDS.map((field) => record[field])]);

export const setPulse = (record: NetworkRecord, pulse: string | undefined): void => {
  const [, ...values]: unknown[] = pulse ? JSON.parse(pulse) : [];
  for (const [i, field] of FIELDS.entries()) if (typeof values[i] === 'number') record[field] = values[i] as number;
};
