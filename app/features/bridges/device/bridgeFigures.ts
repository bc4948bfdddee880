import { I18n, numberText } from '#/core/text/I18n';

/** For how long a bridge has been running. */
export const formatTime = (seconds: number): string => {
  const minutes = Math.floor(seconds / 60);
  const hours = Math.floor(minutes / 60);
  if (!(minutes >= 1)) return I18n.t('utils.lessOneMin');
  if (hours < 24) return I18n.t('netBridgeMng.hoursAndMinutes', { hours, minutes: minutes % 60 });
  return I18n.t('netBridgeMng.daysAndHours', { days: Math.floor(hours / 24), hours: hours % 24 });
};

/** How many of four bars a signal in dBm fills; undefined when there is none. */
export const rssiLevel = (rssi?: string | number): 1 | 2 | 3 | 4 | undefined => {
  const signal = Number(rssi);
  if (!signal) return undefined;
  return signal < -70 ? 1 : signal < -60 ? 2 : signal < -50 ? 3 : 4;
};

/** Bridges count the use of their channel from 0 to 255. */
export const channelUse = (chutil?: string | number): string =>
  numberText(`${Math.floor(((Number(chutil) || 0) / 255) * 100)}%`);
