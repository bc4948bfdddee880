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

type Label = NonNullable<ProductType['label']>;

/** The name of each kind of device, and the text for a device without a name. */
const texts: Record<Label, [name: () => string, unnamed: string]> = {
  gateway: [() => I18n.t('utils.gateway'), 'utils.unamedGateway'],
  wirelessRouter: [() => I18n.t('utils.wirelessRouter'), 'utils.unnamedWirelessRouter'],
  homeRouter: [() => I18n.t('utils.homeRouter'), 'utils.unamedHomeRouter'],
  ac: [() => I18n.t('utils.ac'), 'utils.unamedDev'],
  switch: [() => I18n.t('utils.switch'), 'utils.unnamedSwitch'],
  ap: [() => 'AP', 'utils.unamedAp'],
};

/** The name that devices leave the factory with. */
const FACTORY_NAME = 'Tolvar';

/** Returns whether a user has given the device this name. */
export const isGivenName = (name = ''): boolean => !!name.trim() && name.toLowerCase() !== FACTORY_NAME.toLowerCase();

const firstOf = (...values: unknown[]): string => values.map(textOf).find((value) => value !== '') ?? '';

const commonLabels = { GATEWAY: 'gateway', AC: 'ac', SWITCH: 'switch', AP: 'ap' } as const;

const labelOf = (device: Record<string, unknown>): Label | undefined => {
  const [product, commonType] = [textOf(device.product), textOf(device.commonType)];
  if (!product) {
    const common = columnWithin(commonType, 'commonType');
    return common === 'QO' ? productTypes.get(textOf(device.productType))?.label : common && commonLabels[common];
  }
  const label = columnWithin(product, 'label');
  if (label === 'gateway' && device.deviceType === WIRELESS_ROUTER_GATEWAY_MODEL) return 'wirelessRouter';
  if (label && label !== 'ac') return label;
  // Some routers of this type report that they are controllers.
  const isKov = [device.deviceType, device.productClass].some((model) => textOf(model).startsWith('KOV'));
  if (isKov) return 'gateway';
  if (label) return label;
  if (product.includes('GW_KUMA')) return 'gateway';
  return commonType.includes('SWITCH') ? 'switch' : undefined;
};

/** What to show of a device; `fromNimbo`: its record came from the cloud. */
export const transformDeviceInfo = (record: object, fromNimbo?: boolean): DeviceDisplayInfo => {
  const device = record as Record<string, unknown>;
  const label = labelOf(device);
  const name = firstOf(device.aliasName, device.hostName, FACTORY_NAME);
  const countsClients = ![device.product, device.productType].some((type) => textOf(type).includes('FEP'));
  const product = textOf(device.product);
  return {
    productName: label ? texts[label][0]() : product || device.commonType ? '' : I18n.t('utils.unknow'),
    deviceTypeName: firstOf(device.deviceType, device.productClass) || I18n.t('utils.unknow'),
    online: firstOf(device.status, device.onlineStatus, 'OFF'),
    channelNum: firstOf(device.channel, device.channels),
    devname: isGivenName(name) ? name : I18n.t(label ? texts[label][1] : 'utils.unamedDev'),
    staNumT: (fromNimbo ? device.staNums : countsClients ? device.staNum : undefined) as number | undefined,
    ipAddrT: textOf(fromNimbo ? device.localIp : device.ip),
    macT: textOf(device.mac),
    serialNumberT: textOf(device.serialNumber),
    softwareT: fromNimbo ? textOf(device.softwareVersion) : firstOf(device.software, device.softwareVersion),
    channelUtil: fromNimbo ? '' : textOf(device.chutil),
    devType:
      product && device.deviceType === WIRELESS_ROUTER_GATEWAY_MODEL ? 'ZOQ' : firstOf(product, device.productType),
  };
};

/** Returns the name alone. For a device without one, the text names only access points and gateways. */
export const getDeviceName = (record: object): string => {
  const device = record as Record<string, unknown>;
  const name = firstOf(device.aliasName, device.hostName, FACTORY_NAME);
  if (name !== FACTORY_NAME) return name;
  const product = textOf(device.product);
  const label = product ? columnWithin(product, 'label') : labelOf(device);
  return I18n.t(label === 'ap' || label === 'gateway' ? texts[label][1] : 'utils.unamedDev');
};
