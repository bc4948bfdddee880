import type { SchemeDeviceRow, SchemeResult } from '../../making/schemeRecords';
import { isPrice } from '../money';
import { changeRows, WITHHELD } from '../quoteRows';

export type PriceName = 'marketPrice' | 'channelPrice';

/** The prices typed for a row. */
export type PriceEdit = Partial<Record<PriceName, string>>;

/** By the rows' `index`. */
export type PriceEdits = Record<number, PriceEdit>;

/**
 * Returns whether a price is valid. A cost price may be empty. An empty customer's price would give the device away.
 */
export const isPriceValid = (row: SchemeDeviceRow, edit: PriceEdit, name: PriceName): boolean => {
  const text = edit[name];
  if (text) return isPrice(text);
  return text === undefined || name === 'channelPrice' || Number(row.marketPrice) === WITHHELD;
};

export const arePricesValid = (rows: SchemeDeviceRow[], edits: PriceEdits): boolean =>
  rows.every((row) => {
    const edit = edits[row.index] ?? {};
    return isPriceValid(row, edit, 'marketPrice') && isPriceValid(row, edit, 'channelPrice');
  });

/** Returns the text of the field. */
export const fieldText = (row: SchemeDeviceRow, edit: PriceEdit, name: PriceName): string =>
  edit[name] ?? (Number(row[name]) === WITHHELD ? '' : `${row[name]}`);

/** Returns a price of a row after the user's edit. A withheld price stays withheld if he deletes what he has typed. */
const priceAfter = (row: SchemeDeviceRow, edit: PriceEdit, name: PriceName) => {
  const text = edit[name];
  if (text === undefined) return row[name];
  return !text && Number(row[name]) === WITHHELD ? WITHHELD : Number(text);
};

/** Returns the quote with the typed prices, and no other change. */
export const withPrices = (quote: SchemeResult, edits: PriceEdits): SchemeResult =>
  changeRows(quote, (row): SchemeDeviceRow => {
    const edit = edits[row.index];
    if (!edit) return row;
    return {
      ...row,
      marketPrice: priceAfter(row, edit, 'marketPrice'),
      channelPrice: priceAfter(row, edit, 'channelPrice'),
    };
  });
