import { normalizeDevMode } from './devMode';

test.each([
  ['vux', '', 'ROUTER'],
  ['PEQ', undefined, 'ROUTER'],
  ['KIV', '', 'AP'],
  ['SWITCH', null, 'SWITCH'],
  ['DUX', '', 'AC'],
  ['WIM', '', 'UNKNOWN'],
  ['LOQ', 'AP,ROUTER', 'SWITCH'],
  ['KIV', 'AP,ROUTER', 'AP'],
  [7, 'AP', ''],
])('%p with modes %p is %s', (productType, modes, mode) => {
  expect(normalizeDevMode(productType, modes)).toBe(mode);
});
