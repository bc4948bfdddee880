import { dayPattern, formatDateTime } from '#/core/helpers/format';
import type { StaDisplayInfo } from '#/core/helpers/staInfo';
import { I18n } from '#/core/text/I18n';

// What `transformStaInfo` gives, in words.

type Shown = Pick<StaDisplayInfo, 'staType' | 'band' | 'onlineTime'>;

/** Some sources only set `staType` for wired clients. */
export const isWireless = ({ staType }: Pick<Shown, 'staType'>): boolean => !staType || staType === 'wireless';

export type Signal = { level: 1 | 2 | 3; text: string };

export const signalOf = (rssi: number | string): Signal => {
  const strength = Math.abs(Number.parseInt(`${rssi}`, 10) || 0);
  if (strength >= 80) return { level: 1, text: I18n.t('netInfo.weakSignal') };
  if (strength >= 70) return { level: 2, text: I18n.t('netInfo.generalSignal') };
  return { level: 3, text: I18n.t('netInfo.strongSignal') };
};

const timeOf = ({ onlineTime }: Shown) =>
  Number(onlineTime) ? formatDateTime(Number(onlineTime), dayPattern('MM/dd hh:mm:ss')) : '';

/** How a client is connected. */
export const connectionOf = (shown: Shown): string => {
  if (isWireless(shown)) return shown.band || 'Wi-Fi';
  return I18n.t(shown.staType === 'wire' ? 'netInfo.wired' : 'common.online');
};

/** Like `connectionOf`, with the time when the client joined. */
export const cameAt = (shown: Shown): string => {
  const [how, time] = [connectionOf(shown), timeOf(shown)];
  if (!time) return how;
  return shown.staType === 'unknow' ? `${how} ${time}` : I18n.t('netInfo.access', { how, time });
};
