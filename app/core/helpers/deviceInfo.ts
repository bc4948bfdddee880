import { textOf } from '#/core/helpers/data';
import { columnWithin, type ProductType, productTypes, WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';

/** How a device shows in lists, whether its record came from the cloud or from a device. */
export type DeviceDisplayInfo = {
  /** What kind of device it is, in words. */
  productName: string;
  /** The model. */
  deviceTypeName: string;
  online: string;
  channelNum: string;
  /** The device's name, or a text if it has none. */
  devname: string;
  /** The number of clients; absent for devices that count none. */
  staNumT?: number;
  ipAddrT: string;
  macT: string;
  serialNumberT: string;
  softwareT: string;
  /** Only devices report it, not the cloud. */
  channelUtil: string;
  /** The product type by which pictures and panels are chosen. */
  devType: string;
};

type Device = Record<string, unknown>;
type Label = NonNullable<ProductType['label']>;

const labels: Record<Label, { kind: () => string; unnamedKey: string }> = {
  gateway: { kind: () => I18n.t('utils.gateway'), unnamedKey: 'utils.unamedGateway' },
  wirelessRouter: { kind: () => I18n.t('utils.wirelessRouter'), unnamedKey: 'utils.unnamedWirelessRouter' },
  homeRouter: { kind: () => I18n.t('utils.homeRouter'), unnamedKey: 'utils.unamedHomeRouter' },
  ac: { kind: () => I18n.t('utils.ac'), unnamedKey: 'utils.unamedDev' },
  switch: { kind: () => I18n.t('utils.switch'), unnamedKey: 'utils.unnamedSwitch' },
  ap: { kind: () => 'AP', unnamedKey: 'utils.unamedAp' },
};

/** The name that devices leave the factory with. */
const FACTORY_NAME = 'Tolvar';

/** Returns whether a user has given the device this name. */
export const isGivenName = (name = ''): boolean => !!name.trim() && name.toLowerCase() !== FACTORY_NAME.toLowerCase();

const firstText = (...values: unknown[]): string => values.map(textOf).find((text) => text !== '') ?? '';

const nameOf = (device: Device) => firstText(device.aliasName, device.hostName, FACTORY_NAME);

const commonLabels = { GATEWAY: 'gateway', AC: 'ac', SWITCH: 'switch', AP: 'ap' } as const;

/** Returns the label of a device that only the cloud describes: it sends no `product`. */
const labelFromCloud = (device: Device): Label | undefined => {
  const commonType = columnWithin(textOf(device.commonType), 'commonType');
  if (!commonType) return undefined;
  return commonType === 'QO' ? productTypes.get(textOf(device.productType))?.label : commonLabels[commonType];
};

const labelOf = (device: Device): Label | undefined => {
  const product = textOf(device.product);
  if (!product) return labelFromCloud(device);
  const label = columnWithin(product, 'label');
  if (label === 'gateway' && device.deviceType === WIRELESS_ROUTER_GATEWAY_MODEL) return 'wirelessRouter';
  if (label && label !== 'ac') return label;
  // Some routers of this type report that they are controllers.
  const isKov = [device.deviceType, device.productClass].some((model) => textOf(model).startsWith('KOV'));
  if (isKov) return 'gateway';
  if (label) return label;
  if (product.includes('GW_KUMA')) return 'gateway';
  return textOf(device.commonType).includes('SWITCH') ? 'switch' : undefined;
};

/** Returns what kind of device it is, in words; empty for a type that has no words. */
const productNameOf = (device: Device) => {
  const label = labelOf(device);
  if (label) return labels[label].kind();
  const hasType = !!device.product || !!device.commonType;
  return hasType ? '' : I18n.t('utils.unknow');
};

/** Returns the device's name, or a text such as "Unnamed switch". */
const displayNameOf = (device: Device) => {
  const name = nameOf(device);
  if (isGivenName(name)) return name;
  const label = labelOf(device);
  return I18n.t(label ? labels[label].unnamedKey : 'utils.unamedDev');
};

/** Returns how many clients the device has counted itself, or undefined for switches, which count none. */
const clientsOnSite = (device: Device) => {
  const isSwitch = [device.product, device.productType].some((type) => textOf(type).includes('FEP'));
  return isSwitch ? undefined : device.staNum;
};

/** Returns the product type by which pictures are chosen. */
const pictureTypeOf = (device: Device) => {
  if (device.product && device.deviceType === WIRELESS_ROUTER_GATEWAY_MODEL) return 'ZOQ';
  return firstText(device.product, device.productType);
};

/**
 * Returns what lists show of a device: name, state, addresses, firmware and so on. `fromNimbo`: its record came from
 * the cloud, which names some fields differently.
 */
export const transformDeviceInfo = (record: object, fromNimbo?: boolean): DeviceDisplayInfo => {
  const device = record as Device;
  return {
    productName: productNameOf(device),
    deviceTypeName: firstText(device.deviceType, device.productClass) || I18n.t('utils.unknow'),
    online: firstText(device.status, device.onlineStatus, 'OFF'),
    channelNum: firstText(device.channel, device.channels),
    devname: displayNameOf(device),
    staNumT: (fromNimbo ? device.staNums : clientsOnSite(device)) as number | undefined,
    ipAddrT: textOf(fromNimbo ? device.localIp : device.ip),
    macT: textOf(device.mac),
    serialNumberT: textOf(device.serialNumber),
    softwareT: fromNimbo ? textOf(device.softwareVersion) : firstText(device.software, device.softwareVersion),
    channelUtil: fromNimbo ? '' : textOf(device.chutil),
    devType: pictureTypeOf(device),
  };
};

/** Returns the name alone. For a device without a name, the text names only access points and gateways. */
export const getDeviceName = (record: object): string => {
  const device = record as Device;
  const name = nameOf(device);
  if (name !== FACTORY_NAME) return name;
  const label = device.product ? columnWithin(textOf(device.product), 'label') : labelOf(device);
  return I18n.t(label === 'ap' || label === 'gateway' ? labels[label].unnamedKey : 'utils.unamedDev');
};
