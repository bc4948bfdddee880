import type { SchemeDeviceRow, SchemeResult } from '../../making/schemeRecords';
import { isPrice } from '../money';
import { changeRows, WITHHELD } from '../quoteRows';

export type PriceName = 'marketPrice' | 'channelPrice';

/** What was typed for a row. */
export type PriceEdit = Partial<Record<PriceName, string>>;

/** By the rows' numbers. */
export type PriceEdits = Record<number, PriceEdit>;

/** A cost price may be left out. An emptied price of the customer's would give the device away. */
export const isTyped = (row: SchemeDeviceRow, edit: PriceEdit, name: PriceName): boolean => {
  const text = edit[name];
  if (text) return isPrice(text);
  return text === undefined || name === 'channelPrice' || Number(row.marketPrice) === WITHHELD;
};

export const isValid = (rows: SchemeDeviceRow[], edits: PriceEdits): boolean =>
  rows.every((row) => {
    const edit = edits[row.index] ?? {};
    return isTyped(row, edit, 'marketPrice') && isTyped(row, edit, 'channelPrice');
  });

/** What stands in the field. */
export const fieldText = (row: SchemeDeviceRow, edit: PriceEdit, name: PriceName): string =>
  edit[name] ?? (Number(row[name]) === WITHHELD ? '' : `${row[name]}`);

/** The quote with the prices that were typed, and nothing else changed. */
export const withPrices = (quote: SchemeResult, edits: PriceEdits): SchemeResult =>
  changeRows(quote, (row) => {
    const edit = edits[row.index];
    if (!edit) return row;
    // A price that the cloud keeps to itself stays one when what was typed is erased again.
    const isWithheld = (name: string) => Number(row[name as PriceName]) === WITHHELD;
    const prices = Object.entries(edit).map(([name, text]) => [
      name,
      !text && isWithheld(name) ? WITHHELD : Number(text),
    ]);
    return { ...row, ...Object.fromEntries(prices) };
  });
