import { I18n } from '#/core/text/I18n';
import { schemeEdition } from '../making/schemeEdition';
import type { SchemeDeviceRow, SchemeResult } from '../making/schemeRecords';
import { selectedRows } from '../making/schemeTotals';

/** Other phones and the cloud know a row of the user's own by this, in every language. */
export const OWN_TYPE = '自定义';

/** A price that the cloud keeps to itself. */
export const WITHHELD = -1;

export const isOwnRow = ({ type }: SchemeDeviceRow): boolean => `${type}`.includes(OWN_TYPE);

export const typeOf = (row: SchemeDeviceRow): string => (isOwnRow(row) ? I18n.t('common.personalSection') : row.type);

/** What belongs to a quote, as this edition shows it. */
export const rowsOf = (quote: Partial<SchemeResult>): SchemeDeviceRow[] =>
  selectedRows(schemeEdition().hasOwnRows ? quote : { devices: quote.devices });

/** The quote with each row of both lists as `change` gives it; a row for which that is nothing goes. */
export const changeRows = (
  quote: SchemeResult,
  change: (row: SchemeDeviceRow) => SchemeDeviceRow | undefined,
): SchemeResult => {
  const all = (rows: SchemeDeviceRow[]) => rows.map(change).filter((row) => row !== undefined);
  const { devices, selfdefine_devices } = quote;
  return {
    ...quote,
    devices: all(devices),
    ...(selfdefine_devices && { selfdefine_devices: all(selfdefine_devices) }),
  };
};

/** New rows of the user's own get numbers that no other row has. */
export const addRows = (quote: SchemeResult, added: SchemeDeviceRow[]): SchemeResult => {
  const own = quote.selfdefine_devices ?? [];
  const all = [...quote.devices, ...own];
  const last = Math.max(all.length, ...all.map(({ index }) => index));
  return { ...quote, selfdefine_devices: [...own, ...added.map((row, at) => ({ ...row, index: last + at + 1 }))] };
};
