import { Constant } from '#/core/constants/Constant';
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { checkKestroPassword } from '#/core/helpers/validate';
import { isOf, plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { getCommonType } from '#/model/catalog/deviceKinds';
import type { AddDeviceHistoryItem } from '#/model/create/addDeviceHistory';
import { checkEditDeviceName } from '#/model/validators';

/** A device to add, scanned or typed. */
export type NewDevice = AddDeviceHistoryItem & {
  /** The administrator's, if the cloud has to sign in to the device. */
  password?: string;
};

/** How the device was entered, for the cloud. */
export type Source = 'qrcode' | 'handy';

export const noDevice: NewDevice = { deviceType: 'LOQ', deviceModel: '', deviceSn: '', deviceMac: '', deviceName: '' };

const kindNames: Record<string, string> = {
  SWITCH: 'utils.switch',
  AP: 'utils.wirelessAp',
  GATEWAY: 'utils.gateway',
  QO: 'utils.wirelessRouter',
  AC: 'utils.ac',
  PYK: 'utils.netBridge',
};

export const kindLabel = (deviceType: string): string => {
  const name = kindNames[getCommonType(deviceType)];
  return name ? I18n.t(name) : deviceType;
};

/** The kinds that can be added by serial number. Bridges only start new projects. */
export const typedKinds = (isNewProject: boolean): string[] => [
  ...['LOQ', 'KIV', 'VUX', 'AC'],
  ...(isNewProject ? ['PYK'] : []),
];

/** Whether the cloud signs in to the device to take it over. */
export const needsPassword = ({ deviceType, deviceModel }: NewDevice): boolean =>
  plainModel(deviceModel).startsWith('KOV') || (Constant.isIntlVersion() && isOf(deviceType, 'GATEWAY'));

const passwordFault = (password: string) => {
  if (!password) return I18n.t('addDevice.devicePsdEmpty');
  if (password === DEVICE_FACTORY_PASSWORD) return I18n.t('addDevice.devicePsdFactory');
  return checkKestroPassword(password).msg;
};

type Faults = { deviceSn?: string; password?: string; deviceName?: string };

/** Returns the entry without stray spaces, and its errors. The cloud stores serial numbers in capitals. */
export const checkEntry = (enteredDevice: NewDevice): { device: NewDevice; faults: Faults | undefined } => {
  const { password = '', ...texts } = enteredDevice;
  const trimmed = Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text.trim()]));
  const device: NewDevice = { ...(trimmed as NewDevice), deviceSn: enteredDevice.deviceSn.trim().toUpperCase() };
  if (needsPassword(enteredDevice)) device.password = password.trim();
  const { deviceSn, deviceName } = device;
  const faults: Faults = {
    deviceSn: deviceSn.length < 13 || deviceSn.length > 15 ? I18n.t('addDevice.deviceSNEmpty') : '',
    password: device.password === undefined ? '' : passwordFault(device.password),
    deviceName: deviceName && checkEditDeviceName(deviceName),
  };
  return { device, faults: Object.values(faults).some(Boolean) ? faults : undefined };
};
