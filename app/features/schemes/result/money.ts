import { numberText } from '#/core/text/I18n';

/** Yuan. Sums of cents may end in many digits, of which people read two: what is left of nothing has no sign. */
export const money = (amount: number | string): string => {
  const text = Number(amount).toLocaleString('en-US', { maximumFractionDigits: 2 });
  return `￥${numberText(text === '-0' ? '0' : text)}`;
};

export const isPrice = (text: string): boolean => /^\d{1,9}(\.\d{0,2})?$/.test(text);
