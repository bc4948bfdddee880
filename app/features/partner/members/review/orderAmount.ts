/** Returns the typed amount, reduced to digits, one point and two decimals. */
export const orderAmount = (typed: string): string => {
  if (typed.startsWith('.')) return '';
  const [whole = '', ...decimals] = typed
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
