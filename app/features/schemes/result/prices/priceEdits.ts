import type { SchemeDeviceRow, SchemeResult } from '../../making/schemeRecords';
import { isPrice } from '../money';
import { changeRows, WITHHELD } from '../quoteRows';

export type PriceName = 'marketPrice' | 'channelPrice';

/** The prices typed for a row. */
export type PriceEdit = Partial<Record<PriceName, string>>;

/** By the rows' `index`. */
export type PriceEdits = Record<number, PriceEdit>;

/** Returns whether a price is valid. A cost price may be empty. An empty customer's price would give the device away. */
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

/** Returns the text of the field. */
export const fieldText = (row: SchemeDeviceRow, edit: PriceEdit, name: PriceName): string =>
  edit[name] ?? (Number(row[name]) === WITHHELD ? '' : `${row[name]}`);

/** Returns the quote with the typed prices, and no other change. */
export const withPrices = (quote: SchemeResult, edits: PriceEdits): SchemeResult =>
  changeRows(quote, (row) => {
    const edit = edits[row.index];
    if (!edit) return row;
    // A withheld price stays withheld if the user deletes what he has typed.
    const isWithheld = (name: string) => Number(row[name as PriceName]) === WITHHELD;
    const prices = Object.entries(edit).map(([name, text]) => [
      name,
      !text && isWithheld(name) ? WITHHELD : Number(text),
    ]);
    return { ...row, ...Object.fromEntries(prices) };
  });
