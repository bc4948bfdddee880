import { textOf } from '#/core/helpers/data';
import { WIRELESS_ROUTER_GATEWAY_MODEL } from '#/core/helpers/wirelessRouterGateway';
import { I18n } from '#/core/text/I18n';

/** How a device shows in lists, whether its record came from the cloud or from a device. */
export type DeviceDisplayInfo = {
  /** What kind of device it is, in words. */
  productName: string;
  /** The model. */
  deviceTypeName: string;
  online: string;
  channelNum: string;
  /** The device's name, or a text for one without. */
  devname: string;
  /** The number of clients; absent for devices that count none. */
  staNumT?: number;
  ipAddrT: string;
  macT: string;
  serialNumberT: string;
  softwareT: string;
  /** Only devices themselves tell it. */
  channelUtil: string;
  /** The product kind that picks pictures and panels. */
  devType: string;
};

type Kind = 'ap' | 'gateway' | 'wirelessRouter' | 'homeRouter' | 'switch' | 'ac' | 'unknown' | 'none';
type Rule = [Kind, ...string[]];

const kindNames: Record<Kind, () => string> = {
  ap: () => 'AP',
  gateway: () => I18n.t('utils.gateway'),
  wirelessRouter: () => I18n.t('utils.wirelessRouter'),
  homeRouter: () => I18n.t('utils.homeRouter'),
  switch: () => I18n.t('utils.switch'),
  ac: () => I18n.t('utils.ac'),
  unknown: () => I18n.t('utils.unknow'),
  none: () => '',
};

const unnamedKeys: Partial<Record<Kind, string>> = {
  ap: 'utils.unamedAp',
  gateway: 'utils.unamedGateway',
  wirelessRouter: 'utils.unnamedWirelessRouter',
  homeRouter: 'utils.unamedHomeRouter',
  switch: 'utils.unnamedSwitch',
};

/** The name that devices leave the factory with. */
const FACTORY_NAME = 'Tolvar';

const firstOf = (...values: unknown[]): string => values.map(textOf).find((value) => value !== '') ?? '';

const AP: Rule = ['ap', 'AP', 'KIV', 'HUX'];

/** The kind of the first rule one of whose marks is in the text. */
const match = (value: string, ...rules: Rule[]): Kind | undefined =>
  rules.find(([, ...marks]) => marks.some((mark) => value.includes(mark)))?.[0];

const kindOfProduct = (device: Record<string, unknown>, product: string): Kind => {
  const kind = match(
    product,
    AP,
    ['gateway', 'VU'],
    ['wirelessRouter', 'ZOQ'],
    ['homeRouter', 'PEQ', 'WIM'],
    ['switch', 'LOQ', 'FEP'],
  );
  if (kind === 'gateway' && device.deviceType === WIRELESS_ROUTER_GATEWAY_MODEL) return 'wirelessRouter';
  if (kind) return kind;
  if ([device.deviceType, device.productClass].some((model) => textOf(model).startsWith('KOV'))) return 'gateway';
  return (
    match(product, ['ac', 'DUX'], ['gateway', 'GW_KUMA']) ??
    match(textOf(device.commonType), ['switch', 'SWITCH']) ??
    'none'
  );
};

const routerKinds: Record<string, Kind> = { ZOQ: 'wirelessRouter', PEQ: 'homeRouter', WIM: 'homeRouter' };

const kindOf = (device: Record<string, unknown>): Kind => {
  const [product, commonType] = [textOf(device.product), textOf(device.commonType)];
  if (product) return kindOfProduct(device, product);
  if (!commonType) return 'unknown';
  const kind = match(commonType, AP, ['gateway', 'VU', 'GATEWAY']);
  if (kind) return kind;
  if (['QO', 'ZOQ', 'PEQ'].some((mark) => commonType.includes(mark))) {
    return routerKinds[textOf(device.productType)] ?? 'none';
  }
  return match(commonType, ['switch', 'SWITCH'], ['ac', 'AC', 'DUX', 'HUZ']) ?? 'none';
};

/** What to show of a device; `fromNimbo`: its record came from the cloud. */
export const transformDeviceInfo = (record: object, fromNimbo?: boolean): DeviceDisplayInfo => {
  const device = record as Record<string, unknown>;
  const kind = kindOf(device);
  const name = firstOf(device.aliasName, device.hostName, FACTORY_NAME);
  const isNamed = name.toLowerCase() !== FACTORY_NAME.toLowerCase();
  const countsClients = ![device.product, device.productType].some((type) => textOf(type).includes('FEP'));
  const product = textOf(device.product);
  return {
    productName: kindNames[kind](),
    deviceTypeName: firstOf(device.deviceType, device.productClass) || I18n.t('utils.unknow'),
    online: firstOf(device.status, device.onlineStatus, 'OFF'),
    channelNum: firstOf(device.channel, device.channels),
    devname: isNamed ? name : I18n.t(unnamedKeys[kind] ?? 'utils.unamedDev'),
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

/** The name alone, with fewer kinds told apart; only the exact factory name counts as none. */
export const getDeviceName = (record: object): string => {
  const device = record as Record<string, unknown>;
  const [product, commonType] = [textOf(device.product), textOf(device.commonType)];
  const kind = product ? match(product, AP, ['gateway', 'VU']) : match(commonType, AP, ['gateway', 'VU', 'GATEWAY']);
  const name = firstOf(device.aliasName, device.hostName, FACTORY_NAME);
  return name === FACTORY_NAME ? I18n.t((kind && unnamedKeys[kind]) ?? 'utils.unamedDev') : name;
};
