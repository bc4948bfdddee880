/** The order in which type lists and main devices are shown. */
const typeOrder = [
  ...['GATEWAY', 'KOV', 'VUX', 'VU'],
  ...['ZOQ', 'QO', 'PEQ', 'WIM'],
  ...['AC', 'HUZ', 'DUX'],
  ...['SWITCH', 'FEP', 'LOQ'],
  ...['AP', 'KIV', 'HUX'],
  'PYK',
];

const rank = (productType: string) => typeOrder.indexOf(productType) + 1 || typeOrder.length + 1;

export const byTypeOrder = (a: { productType: string }, b: { productType: string }): number =>
  rank(a.productType) - rank(b.productType);
