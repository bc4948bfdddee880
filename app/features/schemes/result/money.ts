import { numberText } from '#/core/text/I18n';

/** Formats yuan: "￥5,050" or "￥5,050.50". Rounding can leave "-0", which gets no sign. */
export const money = (amount: number | string): string => {
  const decimals = { minimumFractionDigits: 2, maximumFractionDigits: 2 };
  const text = Number(amount).toLocaleString('en-US', decimals).replace(/\.00$/, '');
  return `￥${numberText(text === '-0' ? '0' : text)}`;
};

export const isPrice = (text: string): boolean => /^\d{1,9}(\.\d{0,2})?$/.test(text);
