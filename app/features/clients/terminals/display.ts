import { sinceText } from '#/core/helpers/format';
import type { StaDisplayInfo } from '#/core/helpers/staInfo';
import { I18n } from '#/core/text/I18n';

// What `transformStaInfo` gives, in words.

type Connection = Pick<StaDisplayInfo, 'staType' | 'band' | 'onlineTime'>;

/** Some sources only set `staType` for wired clients. */
export const isWireless = ({ staType }: Pick<Connection, 'staType'>): boolean => !staType || staType === 'wireless';

export type Signal = { level: 1 | 2 | 3; text: string };

export const signalOf = (rssi: number | string): Signal => {
  const strength = Math.abs(Number.parseInt(`${rssi}`, 10) || 0);
  if (strength >= 80) return { level: 1, text: I18n.t('netInfo.weakSignal') };
  if (strength >= 70) return { level: 2, text: I18n.t('netInfo.generalSignal') };
  return { level: 3, text: I18n.t('netInfo.strongSignal') };
};

const timeOf = ({ onlineTime }: Connection) => (Number(onlineTime) ? sinceText(Number(onlineTime)) : '');

/** Says how a client is connected. */
export const connectionOf = (client: Connection): string => {
  if (isWireless(client)) return client.band || 'Wi-Fi';
  return I18n.t(client.staType === 'wire' ? 'netInfo.wired' : 'common.online');
};

/** Says how a client is connected, and since when. */
export const joiningTextOf = (client: Connection): string => {
  const how = connectionOf(client);
  const time = timeOf(client);
  if (!time) return how;
  return client.staType === 'unknow' ? `${how} ${time}` : I18n.t('netInfo.access', { how, time });
};
