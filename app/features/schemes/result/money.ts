import { numberText } from '#/core/text/I18n';

/** Yuan. Sums of cents may end in many digits, of which people read two. */
export const money = (amount: number | string): string =>
  `￥${numberText(Number(amount).toLocaleString('en-US', { maximumFractionDigits: 2 }))}`;

export const isPrice = (text: string): boolean => /^\d{1,9}(\.\d{0,2})?$/.test(text);
