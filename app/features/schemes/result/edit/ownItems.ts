import { I18n } from '#/core/text/I18n';
import type { SchemeDeviceRow } from '../../making/schemeRecords';
import { isPrice } from '../money';
import { OWN_TYPE } from '../quoteRows';

/** One of the user's own rows, as its form holds it. */
export type OwnItem = { key: number; model: string; num: number | ''; unit: string; marketPrice: string };

export const MAX_COUNT = 999;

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

const refusals = {
  model: ({ model }) => (model.trim() ? (isPlain(model) ? '' : 'styleInvalid') : 'nameNotNull'),
  num: ({ num }) => (num ? '' : 'numNotZero'),
  unit: ({ unit }) => (unit.trim() ? (isPlain(unit) ? '' : 'styleInvalid') : 'unitNotNull'),
  marketPrice: ({ marketPrice }) => (marketPrice ? (isPrice(marketPrice) ? '' : 'priceInvalid') : 'priceNotNull'),
} satisfies Record<string, (item: OwnItem) => string>;

export type ItemField = keyof typeof refusals;

/** Returns what is wrong with a field, or an empty text. */
export const refusalOf = (item: OwnItem, field: ItemField): string => {
  const reason = refusals[field](item);
  return reason && I18n.t(`validate.${reason}`);
};

/** Returns the first error in any of the items, or an empty text. */
export const firstRefusal = (items: OwnItem[]): string =>
  items
    .flatMap((item) => (Object.keys(refusals) as ItemField[]).map((field) => refusalOf(item, field)))
    .find(Boolean) ?? '';

/** `before`: the edited row. A new one gets its number from the quote. */
export const rowOf = ({ model, num, unit, marketPrice }: OwnItem, before?: SchemeDeviceRow): SchemeDeviceRow => ({
  ...(before ?? { index: 0, type: OWN_TYPE, channelPrice: 0 }),
  model: model.trim(),
  num: Number(num),
  unit: unit.trim(),
  marketPrice,
  selected: true,
});
