/*
 * Builds layers and type counts from short device texts and checks what is derived from them: the
 * drawing's rows, the sums, the merge with cloud summaries and the numbers for the detail pages.
 * `devices` makes the records, and the local `topologyOf` runs them through the real counting
 * code, leaving the types unsorted.
 */
import { normalizeDevMode } from '#/core/helpers/devMode';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { createNetTopologyPlusData } from './drawing';
import { addDeviceToLayer, emptyLayers, getLayerSummary } from './layers';
import type { ProductTypeCount } from './TopoLayer';
import { buildTopoOldDataFromLayers } from './topoInfo';
import {
  addDeviceToTypeCounts,
  addDevTypeDetailToProductTypeCountList,
  countProductTypeNum,
  getCommonTypeInfoList,
  getProductTypeInfo,
} from './typeCounts';

/** "KIV KIV20" or, offline, "-KIV KIV20". */
const devices = (...texts: string[]): DeviceRecord[] =>
  texts.map((text, i) => {
    const [productType = '', productClass = ''] = text.replace('-', '').split(' ');
    return {
      serialNumber: `sn${i}`,
      productType,
      productClass,
      devMode: normalizeDevMode(productType),
      onlineStatus: text.startsWith('-') ? 'NEVER_ONLINE' : 'ON',
      softwareVersion: `v${i % 2}`,
      // Neighbours of the main device tell their model like this.
      ...(productType === 'VUX' && { deviceType: `QK-${productClass}` }),
    };
  });

const topologyOf = (...texts: string[]) => {
  const productTypeCountList: ProductTypeCount[] = [];
  const layers = emptyLayers();
  for (const device of devices(...texts)) addDeviceToLayer(productTypeCountList, device, true, layers);
  return { productTypeCountList, layers };
};

const VU = 'VUX VU32';

// A block is written as its caption and online/total, so `KIV40 1/2` is one online and one offline
// device. PYK devices alone open no lowest row, which leaves the gateway by itself; an unknown
// device beside them does.
test.each<[string, string[], string[]]>([
  ['nothing', [], []],
  ['one gateway above two models', [VU, 'KIV KIV20', 'KIV KIV40', '-KIV KIV40'], ['VU32 1/1', 'KIV20 1/1, KIV40 1/2']],
  ['two gateways as a group', [VU, '-VUX VU31'], ['Gateways 1/2']],
  ['switches alone, each model', ['LOQ LQ8', 'LOQ LQ8', 'FEP FEP108'], ['LQ8 2/2, FEP108 1/1']],
  ['switches above an access point', ['LOQ LQ8', 'FEP FEP108', 'KIV KIV20'], ['Switches 2/2', 'KIV20 1/1']],
  ['bridges under a gateway', [VU, 'PYK PYK50'], ['VU32 1/1']],
  ['bridges beside something unknown', ['PYK PYK50', 'NEW N1'], ['PYK50 1/1, N1 1/1']],
])('the drawing shows %s', (_, given, rows) => {
  const drawn = createNetTopologyPlusData(topologyOf(...given).layers);
  expect(
    drawn.map((row) => row.map((block) => `${block.imgName} ${block.onlineCount}/${block.totalCount}`).join(', ')),
  ).toEqual(rows);
});

test('layers, members and types count the same devices', () => {
  const { layers, productTypeCountList } = topologyOf(
    VU,
    '-VUX VU32',
    'KIV KIV20',
    '-KIV KIV20',
    'KIV KIV20',
    'NEW N1',
  );
  // One VU32, two KIV20 and N1 are online; the two texts with a leading hyphen make up the six.
  const counts = { onlineCount: 4, offlineCount: 2, totalCount: 6 };
  expect(getLayerSummary(layers)).toEqual(counts);
  expect(getLayerSummary(layers, 'apLayer')).toEqual({ onlineCount: 2, offlineCount: 1, totalCount: 3 });
  // Index 3 is the access point layer, because `emptyLayers` creates the layers in a fixed order.
  expect(layers[3]?.members).toEqual([
    { deviceType: 'KIV20', productClass: 'KIV20', productType: 'KIV', onlineCount: 2, offlineCount: 1, totalCount: 3 },
  ]);
  // The KIV20 devices stand at positions 2, 3 and 4, so their versions are v0, v1 and v0, each
  // kept once.
  expect(getProductTypeInfo(productTypeCountList, 'KIV').productClassList).toEqual([
    expect.objectContaining({ productClass: 'KIV20', totalCount: 3, softVersionList: ['v0', 'v1'] }),
  ]);
  expect(getProductTypeInfo(productTypeCountList, 'LOQ')).toMatchObject({ onlineCount: 0, totalCount: 0 });
  expect(getProductTypeInfo(undefined, 'LOQ').onlineCount).toBe(0);

  // With `onlineOnly` the offline device still creates the type's entry, at zero; the online one
  // then raises it to 1.
  const online: ProductTypeCount[] = [];
  for (const device of devices('-KIV KIV20', 'KIV KIV20')) addDeviceToTypeCounts(online, device, false, true);
  expect(online[0]).toMatchObject({ totalCount: 1, offlineCount: 0 });
});

test('cloud summaries are merged, sorted and summed by kind', () => {
  const { productTypeCountList: list } = topologyOf('KIV KIV20');
  // KIV starts with 1 of 1 online, and adding 1 of 3 makes 2 of 4. Together with AP's 1 of 1 this
  // gives the 3 of 5 expected below.
  addDevTypeDetailToProductTypeCountList(list, [
    { type: 'KIV', onlineCount: 1, totalCount: 3 },
    { type: 'AP', onlineCount: 1, totalCount: 1 },
    { type: 'VU', onlineCount: 1, totalCount: 1 },
    { type: '', onlineCount: 0, totalCount: 1 },
    { type: 'VUX', onlineCount: 0, totalCount: 1 },
  ]);
  addDevTypeDetailToProductTypeCountList(list, null);
  expect(list.map(({ productType }) => productType)).toEqual(['VUX', 'VU', 'AP', 'KIV', '']);
  expect(countProductTypeNum(list)).toMatchObject({
    ...{ onlineAp: 3, offlineAp: 2, totalAp: 5, totalGateway: 1, totalUnknow: 1, totalAc: 0 },
    ...{ onlineCount: 4, totalCount: 8, oflineCount: 4 },
  });
  // VU and VUX share the GATEWAY group, yet `totalGateway` above is 1: groups follow the common
  // type, the sums by kind follow `countedAs`.
  expect(getCommonTypeInfoList(list).map((group) => `${group.commonType} ${group.totalCount}`)).toEqual([
    'GATEWAY 2',
    'AP 5',
    ' 1',
  ]);
  expect(getCommonTypeInfoList('?' as never)).toEqual([]);
});

// No gateway at all also reads as `isVuOffline`, and one online switch is enough to make
// `isApAllOffline` false.
test.each<[string[], string, object]>([
  [[VU, 'KIV KIV20'], 'vuap', { vuType: 'VUX', isVuOffline: false, isApAllOffline: false }],
  [['-ZOQ ZOQ12', 'LOQ LQ8'], 'vu', { vuType: 'ZOQ', isVuOffline: true, isApAllOffline: false }],
  [['-KIV KIV20'], 'ap', { vuType: '', isVuOffline: true, isApAllOffline: true }],
  [['LOQ LQ8', 'NEW N1'], 'none', { deviceList: [{ deviceType: 'LQ8' }, { deviceType: 'N1' }] }],
  [
    ['LOQ LQ8', 'KIV KIV20'],
    'ap',
    { deviceList: [{ deviceType: 'KIV20' }], switchInfo: { display: true, deviceImg: 'LQ8', totalSwitch: 1 } },
  ],
])('%j makes the shape "%s"', (given, topoType, summary) => {
  expect(buildTopoOldDataFromLayers(topologyOf(...given), true)).toMatchObject({ topoType, ...summary });
});
