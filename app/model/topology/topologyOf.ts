/*
 * Turns a plain device list into everything a network's topology record holds. One pass fills the
 * type list and the layers together, both of which are changed in place; the mixed-scene data and
 * the sums by kind are then derived from the finished type list, not from the devices.
 */
import { byTypeOrder } from '#/core/productTypes';
import { getMixProductTypeNum } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getGwLayerDevices } from '#/model/devices/deviceFilters';
import type { MixSceneData } from '#/model/store/NetworkRecord';
import { addDeviceToLayer, emptyLayers } from './layers';
import type { DeviceKindCounts, ProductTypeCount, TopoLayer } from './TopoLayer';
import { countProductTypeNum } from './typeCounts';

export type Topology = {
  productTypeCountList: ProductTypeCount[];
  layers: TopoLayer[];
  gwLayerDevices: DeviceRecord[];
  mixSceneData: MixSceneData;
} & DeviceKindCounts;

/** Counts a network's devices by type and by layer. */
export const topologyOf = (devices: DeviceRecord[], withClassList = false): Topology => {
  const productTypeCountList: ProductTypeCount[] = [];
  const layers = emptyLayers();
  for (const device of devices) addDeviceToLayer(productTypeCountList, device, withClassList, layers);
  // Types were appended in the order of their first device, so they are sorted once all are known.
  productTypeCountList.sort(byTypeOrder);
  return {
    productTypeCountList,
    layers,
    gwLayerDevices: getGwLayerDevices(devices),
    mixSceneData: getMixProductTypeNum(productTypeCountList),
    ...countProductTypeNum(productTypeCountList),
  };
};
