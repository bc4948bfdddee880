import { WIRELESS_ROUTER_GATEWAY_MODEL as GATEWAY_WITH_WIFI } from '#/core/productTypes';
import { I18n } from '#/core/text/I18n';
import { getDeviceName, transformDeviceInfo } from './deviceInfo';

const t = (key: string) => (key.startsWith('utils.') ? I18n.t(key) : key);

test.each<[object, string, string, string]>([
  // record, kind in words, name of an unnamed one, picture kind
  [{ product: 'KIV' }, 'AP', 'utils.unamedAp', 'KIV'],
  [{ product: 'VUX' }, 'utils.gateway', 'utils.unamedGateway', 'VUX'],
  [{ product: 'VUX', deviceType: GATEWAY_WITH_WIFI }, 'utils.wirelessRouter', 'utils.unnamedWirelessRouter', 'ZOQ'],
  [{ product: 'WIM' }, 'utils.homeRouter', 'utils.unamedHomeRouter', 'WIM'],
  [{ product: 'FEP' }, 'utils.switch', 'utils.unnamedSwitch', 'FEP'],
  [{ product: 'GATEWAY', productClass: 'KOV100' }, 'utils.gateway', 'utils.unamedGateway', 'GATEWAY'],
  [{ product: 'DUX' }, 'utils.ac', 'utils.unamedDev', 'DUX'],
  [{ product: 'DUX', deviceType: 'KOV100' }, 'utils.gateway', 'utils.unamedGateway', 'DUX'],
  [{ product: 'TAZ', commonType: 'SWITCH' }, 'utils.switch', 'utils.unnamedSwitch', 'TAZ'],
  [{ product: 'PYK' }, '', 'utils.unamedDev', 'PYK'],
  [{ commonType: 'QO', productType: 'ZOQ' }, 'utils.wirelessRouter', 'utils.unnamedWirelessRouter', 'ZOQ'],
  [{ commonType: 'QO', productType: 'QO' }, '', 'utils.unamedDev', 'QO'],
  [{ commonType: 'GATEWAY', productType: 'GATEWAY' }, 'utils.gateway', 'utils.unamedGateway', 'GATEWAY'],
  [{ commonType: 'AC', productType: 'HUZ' }, 'utils.ac', 'utils.unamedDev', 'HUZ'],
  [{}, 'utils.unknow', 'utils.unamedDev', ''],
])('%j shows as %s', (record, productName, devname, devType) => {
  expect(transformDeviceInfo(record)).toMatchObject({ productName: t(productName), devname: t(devname), devType });
});

const device = {
  product: 'KIV',
  aliasName: '',
  hostName: 'Lobby',
  deviceType: 'KIV20',
  serialNumber: 'S1',
  mac: '02:4f:10:00:00:01',
  status: 'ON',
  channel: '6',
  chutil: '30',
  staNum: 4,
  staNums: 5,
  ip: '192.168.1.2',
  localIp: '10.0.0.2',
  software: 'local',
  softwareVersion: 'cloud',
};
const shared = {
  devname: 'Lobby',
  deviceTypeName: 'KIV20',
  macT: device.mac,
  serialNumberT: 'S1',
  online: 'ON',
  channelNum: '6',
};

test('cloud and device name their fields differently', () => {
  expect(transformDeviceInfo(device, true)).toMatchObject({
    ...shared,
    staNumT: 5,
    ipAddrT: '10.0.0.2',
    softwareT: 'cloud',
    channelUtil: '',
  });
  expect(transformDeviceInfo(device, false)).toMatchObject({
    ...shared,
    staNumT: 4,
    ipAddrT: '192.168.1.2',
    softwareT: 'local',
    channelUtil: '30',
  });
  expect(transformDeviceInfo({ ...device, product: 'FEP' }, false).staNumT).toBeUndefined();
});

test('the factory name counts as no name; for getDeviceName only if spelled exactly', () => {
  const record = { product: 'AP', hostName: 'TOLVAR' };
  expect(transformDeviceInfo(record).devname).toBe(I18n.t('utils.unamedAp'));
  expect(getDeviceName(record)).toBe('TOLVAR');
  expect(getDeviceName({ product: 'AP', hostName: 'Tolvar' })).toBe(I18n.t('utils.unamedAp'));
  expect(getDeviceName({ commonType: 'GATEWAY' })).toBe(I18n.t('utils.unamedGateway'));
  expect(getDeviceName({ product: 'LOQ' })).toBe(I18n.t('utils.unamedDev'));
});
