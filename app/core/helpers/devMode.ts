const modes: [string, ...string[]][] = [
  ['ROUTER', 'VU', 'QO', 'ZOQ', 'PEQ', 'GATEWAY'],
  ['AP', 'AP', 'KIV', 'HUX'],
  ['SWITCH', 'SW', 'LOQ', 'FEP'],
  ['PYK', 'PYK'],
  ['AC', 'DUX'],
];

/** A device's mode: the first of its list of modes, or what its product type stands for. Switches are always that. */
export const normalizeDevMode = (productType: unknown, modeList?: unknown): string => {
  if (typeof productType !== 'string') return '';
  const type = productType.toUpperCase();
  if (typeof modeList === 'string' && modeList) {
    return /SW|LOQ|FEP/.test(type) ? 'SWITCH' : (modeList.split(',')[0] ?? '');
  }
  return modes.find(([, ...marks]) => marks.some((mark) => type.includes(mark)))?.[0] ?? 'UNKNOWN';
};
