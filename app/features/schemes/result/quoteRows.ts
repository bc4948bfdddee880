import { I18n } from '#/core/text/I18n';
import { schemeEdition } from '../making/schemeEdition';
import type { SchemeDeviceRow, SchemeResult } from '../making/schemeRecords';
import { selectedRows } from '../making/schemeTotals';

/** Marks the user's own rows for other phones and the cloud, in every language. */
export const OWN_TYPE = '自定义';

/** A price that the cloud withholds. */
export const WITHHELD = -1;

export const isOwnRow = ({ type }: SchemeDeviceRow): boolean => `${type}`.includes(OWN_TYPE);

export const typeOf = (row: SchemeDeviceRow): string => (isOwnRow(row) ? I18n.t('common.personalSection') : row.type);

/** Returns the selected rows that this edition shows. */
export const rowsOf = (quote: Partial<SchemeResult>): SchemeDeviceRow[] =>
  selectedRows(schemeEdition().hasOwnRows ? quote : { devices: quote.devices });

/** Returns the quote with all rows changed. Removes a row if `change` returns undefined. */
export const changeRows = (
  quote: SchemeResult,
  change: (row: SchemeDeviceRow) => SchemeDeviceRow | undefined,
): SchemeResult => {
  const changeAll = (rows: SchemeDeviceRow[]) => rows.map(change).filter((row) => row !== undefined);
  const { devices, selfdefine_devices } = quote;
  return {
    ...quote,
    devices: changeAll(devices),
    ...(selfdefine_devices && ({ selfdefine_devices: changeAll(selfdefine_devices) } satisfies Partial<SchemeResult>)),
  };
};

/** Adds the user's own rows, with numbers that no other row has. */
export const addRows = (quote: SchemeResult, newRows: SchemeDeviceRow[]): SchemeResult => {
  const ownRows = quote.selfdefine_devices ?? [];
  const allRows = [...quote.devices, ...ownRows];
  const lastNumber = Math.max(allRows.length, ...allRows.map(({ index }) => index));
  return {
    ...quote,
    selfdefine_devices: [
      ...ownRows,
      ...newRows.map((row, index): SchemeDeviceRow => ({ ...row, index: lastNumber + index + 1 })),
    ],
  };
};
