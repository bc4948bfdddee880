import { withUnit } from '#/core/text/I18n';

export { durationText as formatTime } from '#/core/helpers/format';

/** Returns how many of four bars a signal in dBm fills, or undefined without a signal. */
export const rssiLevel = (rssi?: string | number): 1 | 2 | 3 | 4 | undefined => {
  const signal = Number(rssi);
  if (!signal) return undefined;
  return signal < -70 ? 1 : signal < -60 ? 2 : signal < -50 ? 3 : 4;
};

/** Bridges count the use of their channel from 0 to 255. */
export const channelUse = (chutil?: string | number): string =>
  withUnit(Math.floor(((Number(chutil) || 0) / 255) * 100), '%');
