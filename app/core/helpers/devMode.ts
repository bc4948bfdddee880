import { columnWithin } from '#/core/productTypes';

/**
 * Returns a device's mode: the first of its list of modes, or else that of its product type. Switches always have
 * "SWITCH".
 */
export const normalizeDevMode = (productType: unknown, modeList?: unknown): string => {
  if (typeof productType !== 'string') return '';
  const type = productType.toUpperCase();
  // Some devices write "SW" for a switch.
  const mode = type.includes('SW') ? 'SWITCH' : columnWithin(type, 'mode');
  if (mode === 'SWITCH' || typeof modeList !== 'string' || !modeList) return mode ?? 'UNKNOWN';
  return modeList.split(',')[0] ?? '';
};
