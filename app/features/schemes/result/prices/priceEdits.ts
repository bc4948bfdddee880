import type { SchemeDeviceRow, SchemeResult } from '../../making/schemeRecords';
import { isPrice } from '../money';
import { changeRows, WITHHELD } from '../quoteRows';

export type PriceName = 'marketPrice' | 'channelPrice';

/** What was typed for a row. */
export type PriceEdit = Partial<Record<PriceName, string>>;

/** By the rows' numbers. */
export type PriceEdits = Record<number, PriceEdit>;

/** An emptied field is no price. */
export const isTyped = (text: string | undefined): boolean => !text || isPrice(text);

export const isValid = (edits: PriceEdits): boolean =>
  Object.values(edits).every((edit) => Object.values(edit).every(isTyped));

/** What stands in the field. */
export const fieldText = (row: SchemeDeviceRow, edit: PriceEdit, name: PriceName): string =>
  edit[name] ?? (Number(row[name]) === WITHHELD ? '' : `${row[name]}`);

/** The quote with the prices that were typed, and nothing else changed. */
export const withPrices = (quote: SchemeResult, edits: PriceEdits): SchemeResult =>
  changeRows(quote, (row) => {
    const edit = edits[row.index];
    if (!edit) return row;
    const prices = Object.entries(edit).map(([name, text]) => [name, Number(text)]);
    return { ...row, ...Object.fromEntries(prices) };
  });
