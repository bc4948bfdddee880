import { Constant } from '#/core/constants/Constant';
import { navigationRef } from '#/core/navigation';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { navigationToDevDetail, navigationToGetRoute } from './devicePage';

const VANLO = 'X62P2, Release(06186202)';
const OLD = 'X15P2, Release(06181502)';
const KUMA = `KUMA ${VANLO}`;
const gateway = { productType: 'VUX', productClass: 'VU32', devMode: 'ROUTER', softwareVersion: VANLO };
const withWifi = { ...gateway, productClass: 'VU60W' };
const home = { productType: 'WIM', productClass: 'ZO-K1', devMode: 'ROUTER', softwareVersion: VANLO };
const router = { productType: 'GATEWAY', productClass: 'KOV200-P', devMode: 'ROUTER', softwareVersion: KUMA };

afterEach(() => jest.restoreAllMocks());

type Case = [name: string, edition: 'default' | 'intl' | 'home', device: object, cloud: string, site?: string];
const cases: Case[] = [
  ['a gateway', 'default', gateway, 'VuDetailInfo'],
  ['one with small letters', 'default', { ...gateway, productType: 'vux' }, 'VuDetailInfo'],
  ['one that is offline', 'default', { ...gateway, onlineStatus: 'OFF' }, 'DevDetailInfo', 'VuDetailInfo'],
  ['one with old firmware', 'default', { ...gateway, softwareVersion: OLD }, 'DevDetailInfo', 'VuDetailInfo'],
  ['one that works as a controller', 'default', { ...gateway, devMode: 'AC' }, 'DevDetailInfo'],
  ['the one with Wi-Fi, offline', 'default', { ...withWifi, onlineStatus: 'OFF' }, 'VuDetailInfo'],
  ['the one with Wi-Fi and old firmware', 'default', { ...withWifi, softwareVersion: OLD }, 'DevDetailInfo'],
  ['a home router', 'default', home, 'VuDetailInfo'],
  ['a home router, offline', 'default', { ...home, onlineStatus: 'OFF' }, 'DevDetailInfo', 'VuDetailInfo'],
  ['a home router as a bridge', 'default', { ...home, devMode: 'wirelessBridge' }, 'DevDetailInfo'],
  ['a command-line router', 'default', router, 'KovDetailInfo'],
  ['a command-line router, offline', 'default', { ...router, onlineStatus: 'OFF' }, 'DevDetailInfo'],
  ['a switch', 'default', { productType: 'LOQ' }, 'DevDetailInfo'],
  ['a switch', 'home', { productType: 'LOQ' }, 'WimDetailInfo'],
  ['a gateway', 'intl', gateway, 'VuDetailInfo'],
  ['a command-line router', 'intl', router, 'DevDetailInfoVUEn', 'KovDetailInfo'],
  ['another enterprise gateway', 'intl', { ...router, productClass: 'GAR20' }, 'DevDetailInfoVUEn'],
  ['an enterprise switch', 'intl', { productType: 'SWITCH', softwareVersion: KUMA }, 'DevDetailInfoSwitchEn'],
  ['an enterprise access point', 'intl', { productType: 'AP', softwareVersion: KUMA }, 'DevDetailInfoEn'],
  ['one under a controller', 'intl', { productType: 'AP', apMode: 'FIT' }, 'FitAPDetailInfoEn'],
];

test.each(cases)('%s has its page, edition %s', async (_name, edition, device, cloud, site = cloud) => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  jest.spyOn(Constant, 'isIntlVersion').mockReturnValue(edition === 'intl');
  jest.spyOn(Constant, 'isHomeApp').mockReturnValue(edition === 'home');
  const record = { serialNumber: 'QK1', onlineStatus: 'ON', ...device } as DeviceRecord;
  const pages = [true, false].map((fromNimbo) => navigationToGetRoute({ lnid: 'n1' }, record, fromNimbo));
  expect(await Promise.all(pages)).toEqual([cloud, site]);
});

test('going back from a device leads to the device from which it was opened', async () => {
  jest.spyOn(console, 'log').mockImplementation(() => {});
  jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  const routes = [{ name: 'DevDetailInfo', key: 'access point' }];
  jest.spyOn(navigationRef, 'getRootState').mockReturnValue({ index: 0, routes } as never);
  const dispatch = jest.spyOn(navigationRef, 'dispatch').mockReturnValue();
  const item = { serialNumber: 'QK2', productType: 'LOQ' } as DeviceRecord;
  await navigationToDevDetail({ lnid: 'n1' }, item, true);
  expect(dispatch).toHaveBeenCalledWith(expect.objectContaining({ type: 'PUSH' }));
});
