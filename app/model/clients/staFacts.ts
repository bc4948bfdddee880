import type { StaInfo } from './getStaInfoList';

/** Signals below this, in dBm, are weak. */
export const getWeakSignalValue = () => -75;

/** Whether the client is on one of the first two SSIDs of a network. */
export const isCurWifi = ({ ssid }: Pick<StaInfo, 'ssid'>, wifi: { ssidList?: { ssidName: string }[] }): boolean =>
  (wifi.ssidList ?? []).slice(0, 2).some(({ ssidName }) => ssidName === ssid);
