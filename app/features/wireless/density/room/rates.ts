import type { HighDensityRadio } from '#/services/cloud/smartScene';

/** In KB/s. */
export const DEFAULT_SLOW_LIMIT = 80;

/** A client of a crowded room. All rates are in Kbps. */
export type DensitySta = {
  mac: string;
  alias?: string;
  ssid?: string;
  band?: string;
  /** In dBm. */
  rssi?: string | number;
  /** Received lately. */
  avgDownRate?: number;
  /** Agreed on with the access point. */
  downlinkRate?: number;
  uplinkRate?: number;
};

/** In KB/s with one decimal; undefined if it was not measured. */
export const rateOf = ({ avgDownRate }: DensitySta): string | undefined => {
  const isMeasured = avgDownRate !== undefined && avgDownRate !== null && avgDownRate >= 0;
  return isMeasured ? (avgDownRate / 8).toFixed(1) : undefined;
};

export const isSlow = (sta: DensitySta, limit: number): boolean => Number(rateOf(sta) ?? Number.NaN) < limit;

/** In Mbps. */
export const agreedRate = ({ downlinkRate, uplinkRate }: DensitySta): number =>
  Math.round(((downlinkRate || 0) + (uplinkRate || 0)) / 2 / 1000);

/** In bars. */
export const signalLevel = ({ rssi }: DensitySta): 1 | 2 | 3 => {
  const strength = Math.abs(Number(rssi) || 0);
  if (strength >= 80) return 1;
  return strength >= 70 ? 2 : 3;
};

export const bandOf = ({ radioId }: Pick<HighDensityRadio, 'radioId'>): string => (radioId === 1 ? '2.4G' : '5G');

/** Returns the radio that a client uses. Several may carry its Wi-Fi. */
export const radioOf = <R extends HighDensityRadio>({ ssid, band }: DensitySta, radios: R[]): R | undefined => {
  const ssidRadios = radios.filter((radio) => radio.ssid === ssid);
  return ssidRadios.find((radio) => bandOf(radio) === band) ?? ssidRadios[0];
};
