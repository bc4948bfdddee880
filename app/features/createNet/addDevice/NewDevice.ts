import { Constant } from '#/core/constants/Constant';
import { DEVICE_FACTORY_PASSWORD } from '#/core/deviceAccount';
import { checkKestroPassword } from '#/core/helpers/validate';
import { isOf, plainModel } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { getCommonType } from '#/model/catalog/deviceKinds';
import type { AddDeviceHistoryItem } from '#/model/create/addDeviceHistory';
import { checkEditDeviceName } from '#/model/validators';

/** A device whose code was read, or whose serial number is typed in. */
export type NewDevice = AddDeviceHistoryItem & {
  /** Of its administrator, when the cloud has to sign in to it. */
  password?: string;
};

/** What the cloud is told of how the device was named. */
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

/** What can be added by its serial number alone. A bridge is never part of a network that is there. */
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

/** The entry without stray blanks, and what is wrong with it. */
export const checkEntry = (entered: NewDevice): { device: NewDevice; faults: Faults | undefined } => {
  const { password = '', ...texts } = entered;
  const trimmed = Object.fromEntries(Object.entries(texts).map(([name, text]) => [name, text.trim()]));
  const device = { ...(trimmed as NewDevice), ...(needsPassword(entered) && { password: password.trim() }) };
  const { deviceSn, deviceName } = device;
  const faults: Faults = {
    deviceSn: deviceSn.length < 13 || deviceSn.length > 15 ? I18n.t('addDevice.deviceSNEmpty') : '',
    password: device.password === undefined ? '' : passwordFault(device.password),
    deviceName: deviceName && checkEditDeviceName(deviceName),
  };
  return { device, faults: Object.values(faults).some(Boolean) ? faults : undefined };
};
