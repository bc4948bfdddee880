/** Returns the typed amount, reduced to digits, one point and two decimals. */
export const orderAmount = (typedText: string): string => {
  if (typedText.startsWith('.')) return '';
  const [whole = '', ...decimals] = typedText
    .replace(/^0\d+/, '0')
    .replace(/[^\d.]/g, '')
    .split('.');
  return decimals.length ? `${whole}.${decimals.join('').slice(0, 2)}` : whole;
};

/** Separates the thousands by commas. */
export const shownAmount = (amount: string): string => {
  const [whole = '', ...decimals] = amount.split('.');
  return [whole.replace(/\B(?=(\d{3})+$)/g, ','), ...decimals].join('.');
};
