import { I18n } from '#/core/text/I18n';
import type { SchemeDeviceRow } from '../../making/schemeRecords';
import { MAX_COUNT } from '../../maxCount';
import { isPrice } from '../money';
import { OWN_TYPE } from '../quoteRows';

/** One of the user's own rows, as its form holds it. */
export type OwnItem = { key: number; model: string; num: number | ''; unit: string; marketPrice: string };

export const blankItem = (key: number): OwnItem => ({ key, model: '', num: 1, unit: '', marketPrice: '' });

export const itemOf = ({ model, num, unit, marketPrice }: SchemeDeviceRow): OwnItem => ({
  key: 0,
  model,
  num: num || '',
  unit: unit ?? '',
  marketPrice: `${marketPrice}`,
});

/** Texts that are safe in a spreadsheet and on a web page. */
const isPlain = (text: string) => /^[^\p{Cc}<>]+$/u.test(text);

const textFault = (text: string, faultIfEmpty: string) => {
  if (!text.trim()) return faultIfEmpty;
  return isPlain(text) ? '' : 'styleInvalid';
};

const priceFault = (price: string) => {
  if (!price) return 'priceNotNull';
  return isPrice(price) ? '' : 'priceInvalid';
};

const countFault = (count: number | '') => {
  if (!count) return 'numNotZero';
  return count > MAX_COUNT ? 'numTooLarge' : '';
};

/** Return the key of what is wrong with a field, or an empty text. */
const faults = {
  model: ({ model }) => textFault(model, 'nameNotNull'),
  num: ({ num }) => countFault(num),
  unit: ({ unit }) => textFault(unit, 'unitNotNull'),
  marketPrice: ({ marketPrice }) => priceFault(marketPrice),
} satisfies Record<string, (item: OwnItem) => string>;

export type ItemField = keyof typeof faults;

/** Returns what is wrong with a field, or an empty text. */
export const refusalOf = (item: OwnItem, field: ItemField): string => {
  const fault = faults[field](item);
  return fault && I18n.t(`validate.${fault}`, { most: MAX_COUNT });
};

/** Returns the first error in any of the items, or an empty text. */
export const firstRefusal = (items: OwnItem[]): string =>
  items.flatMap((item) => (Object.keys(faults) as ItemField[]).map((field) => refusalOf(item, field))).find(Boolean) ??
  '';

/** Converts a form into a row of the quote. `before`: the edited row. A new one gets its number from the quote. */
export const rowOf = ({ model, num, unit, marketPrice }: OwnItem, before?: SchemeDeviceRow): SchemeDeviceRow => ({
  ...(before ?? { index: 0, type: OWN_TYPE, channelPrice: 0 }),
  model: model.trim(),
  num: Number(num),
  unit: unit.trim(),
  marketPrice,
  selected: true,
});
