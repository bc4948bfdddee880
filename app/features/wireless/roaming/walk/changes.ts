import { transformDeviceInfo } from '#/core/helpers/deviceInfo';
import { macText } from '#/core/helpers/mac';
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { RoamApRecord, RoamingEvent } from './RoamingEvent';

/** Returns an access point's name in its network. Without the cloud, only its BSSID is known. */
export const pointName = (point: RoamApRecord | undefined, devices: DeviceRecord[]): string => {
  const device = devices.find(({ serialNumber }) => serialNumber && serialNumber === point?.serial_num);
  if (device) return transformDeviceInfo(device).devname;
  const { aliasName, product_class, serial_num, bssid } = point ?? {};
  return `${aliasName || product_class || serial_num || macText(`${bssid ?? ''}`) || I18n.t('netRoaming.unknownPoint')}`;
};

/** The signal just before and just after, in dBm. */
export const signalsOf = ({ roamingDataItem: { rssi_yData }, rssi_xDataIndex: index }: RoamingEvent) => ({
  before: rssi_yData[index - 1],
  after: rssi_yData[index + 1] ?? rssi_yData[index],
});

const SIGNAL_NOISE_DB = 5;

/** By how much the signal became stronger, in dB; below 0: weaker, 0: about as strong as before. */
export const gainOf = (event: RoamingEvent): number | undefined => {
  const { before, after } = signalsOf(event);
  if (before === undefined || after === undefined) return undefined;
  const gain = after - before;
  return Math.abs(gain) > SIGNAL_NOISE_DB ? gain : 0;
};

export const lossOf = ({ packetLoss }: RoamingEvent): number => Math.trunc(Number(packetLoss)) || 0;

/** Users don't notice such a change. */
export const isSmooth = (event: RoamingEvent): boolean => lossOf(event) === 0 && (gainOf(event) ?? 0) >= 0;
