import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import {
  getCommonType,
  getMixProductTypeNum,
  isGwLayerDeviceMix,
  isKumaAp,
  isKumaFitAP,
  isKumaKov,
  isMixAP,
  isMixSceneKumaVanlo,
  isMixWIMKumaAPLayer,
  isNotQO,
} from './deviceKinds';
import { loqPortListMap } from './models';
import { deviceTypeImg, deviceTypeList } from './productCatalog';
import { getHomeBridge2GMac, getHomeBridge5GMac, getMacBytes } from './radioMacs';

test('a model has its picture with and without the prefix; unknown ones go by their kind', () => {
  expect(deviceTypeImg('QK-VU32')).toBe(deviceTypeImg('VU32'));
  expect(deviceTypeImg('')).toBe('');
  const unknown = deviceTypeImg('unknown');
  expect(deviceTypeImg('VU32')).not.toEqual(unknown);
  expect(deviceTypeImg('constructor')).toBe(unknown);
  store.dispatch(appActions.setNimboAllDeviceTypeMap({ NEW1: { commonType: 'SWITCH' } }));
  expect(deviceTypeImg('QK-NEW1')).toBe(deviceTypeImg('switchLayer'));
  expect(deviceTypeImg('ZO-K1')).not.toBe(unknown);
});

test('groups and panels hold as many models and ports as they should', () => {
  expect(Object.fromEntries(Object.entries(deviceTypeList).map(([name, list]) => [name, new Set(list).size]))).toEqual({
    AP: 4,
    VU: 5,
    LOQ: 8,
    FEP: 19,
    LOQ58: 4,
    LOQ24: 4,
    SWITCH: 27,
    unSupportRoamingAp: 9,
  });
  const panel = (model: string) =>
    loqPortListMap[model]?.ports.map((row) => row.map((port) => port && port.name + (port.poe ? '*' : '')).join(' '));
  expect(panel('LQ9F-P')).toEqual(['Fa1* Fa2* Fa3* Fa4* Fa5* Fa6* Fa7* Fa8*  Gi9']);
  expect(panel('LQ18-P')).toEqual([
    'Gi1* Gi3* Gi5* Gi7*  Gi9* Gi11* Gi13* Gi15*',
    'Gi2* Gi4* Gi6* Gi8*  Gi10* Gi12* Gi14* Gi16*     Gi17F Gi18F',
  ]);
  for (const [model, { ports }] of Object.entries(loqPortListMap)) {
    expect([model, ports.flat().filter(Boolean).length]).toEqual([model, Number(/\d+/.exec(model)?.[0])]);
  }
});

test.each([
  ['12:34:56:78:9a:ff', '12:34:56:08:9b:01', '16:34:56:78:9b:01', '16:34:56:78:9b:02', '16:24:56:78:9b:01'],
  ['00:00:00:00:00:01', '02:00:00:00:00:03', '06:10:00:00:00:03', '06:00:00:00:00:04', '06:00:00:00:00:03'],
  ['ff:ff:ff:ff:ff:ff', '02:00:00:00:00:01', '06:10:00:00:00:01', '06:00:00:00:00:02', '06:00:00:00:00:01'],
  ['12-34-56-78-9a-ff', '', '', '', ''],
  ['12:34:56:78:9a', '', '', '', ''],
])('the radio MACs of a home bridge at %s', (base, own2G, other2G, own5G, other5G) => {
  expect([
    getHomeBridge2GMac('ZO-K1', base),
    getHomeBridge2GMac('ZO-K9', base),
    getHomeBridge5GMac('ZO-K1', base),
    getHomeBridge5GMac('ZO-K9', base),
  ]).toEqual([own2G, other2G, own5G, other5G]);
});

test('kinds of devices, and networks that mix them', () => {
  expect(['vux', 'KIV', 'PEQ', 'PYK', undefined].map(getCommonType)).toEqual(['GATEWAY', 'AP', 'QO', 'PYK', '']);
  expect(getMacBytes('0a1bff')).toEqual([10, 27, 255]);
  expect([isKumaKov('QK-KOV200', 'KUMA X32P4'), isKumaKov('KOV200', 'X32P4'), isKumaKov(undefined, '')]).toEqual([
    true,
    false,
    false,
  ]);
  expect([isKumaAp('AP', 'KUMA', 'FIT'), isKumaFitAP('AP', 'FIT'), isKumaAp('AP', 'KUMA', 'FAT')]).toEqual([
    false,
    true,
    true,
  ]);

  const mixSceneData = getMixProductTypeNum([
    { type: 'AP', onlineCount: 1, totalCount: 2 },
    { productType: 'KIV', onlineCount: 1, offlineCount: 2, totalCount: 3 },
    { type: 'HUX', totalCount: 1, neverOnlineCount: 1 },
  ]);
  expect(mixSceneData).toMatchObject({ kumaApTotal: 2, vanloApTotal: 4, vanloApOffline: 2, vanloApNeverOnline: 1 });
  expect([isMixAP, isMixSceneKumaVanlo, isMixWIMKumaAPLayer].map((test) => test({ mixSceneData }))).toEqual([
    true,
    true,
    false,
  ]);
  expect(isMixAP({})).toBe(false);
  expect(isNotQO({ mainProductType: 'ZOQ' })).toBe(false);

  const gateway = (productType: string) => ({
    ...{ productType, serialNumber: productType, productClass: '', devMode: 'ROUTER', onlineStatus: 'ON' },
  });
  expect(isGwLayerDeviceMix([gateway('GATEWAY'), gateway('VUX')])).toEqual({ isMixGw: true, isAllVanloGw: false });
  expect(isGwLayerDeviceMix([gateway('VUX'), gateway('ZOQ')])).toEqual({ isMixGw: false, isAllVanloGw: true });
  expect(isGwLayerDeviceMix([])).toEqual({ isMixGw: false, isAllVanloGw: false });
});
