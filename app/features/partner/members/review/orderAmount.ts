/** The amount that is meant by what stands in the field: digits, at most one point, at most two decimals. */
export const orderAmount = (typed: string): string => {
  if (typed.startsWith('.')) return '';
  const [whole = '', ...decimals] = typed
    .replace(/^0\d+/, '0')
    .replace(/[^\d.]/g, '')
    .split('.');
  return decimals.length ? `${whole}.${decimals.join('').slice(0, 2)}` : whole;
};

/** The same with its thousands apart. */
export const shownAmount = (amount: string): string => {
  const [whole = '', ...decimals] = amount.split('.');
  return [whole.replace(/\B(?=(\d{3})+$)/g, ','), ...decimals].join('.');
};
