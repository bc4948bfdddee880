import { numberText } from '#/core/text/I18n';

/** Formats yuan with at most two decimals. Rounding can leave "-0", which gets no sign. */
export const money = (amount: number | string): string => {
  const text = Number(amount).toLocaleString('en-US', { maximumFractionDigits: 2 });
  return `￥${numberText(text === '-0' ? '0' : text)}`;
};

export const isPrice = (text: string): boolean => /^\d{1,9}(\.\d{0,2})?$/.test(text);
