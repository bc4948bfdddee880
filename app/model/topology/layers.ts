import { plainModel } from '#/core/productTypes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { Counts, LayerName, ProductTypeCount, TopoLayer, TopoType } from './TopoLayer';
import { addDeviceToTypeCounts, createCounts, increase, sumCounts } from './typeCounts';

const layerModes = new Map<LayerName, string[]>([
  ['gwLayer', ['ROUTER']],
  ['acLayer', ['AC']],
  ['switchLayer', ['SWITCH']],
  ['apLayer', ['AP', 'wiredBridge', 'wirelessBridge']],
  ['pykLayer', ['PYK']],
]);
const layersByMode = new Map([...layerModes].flatMap(([name, modes]) => modes.map((mode) => [mode, name] as const)));

const layerNames: LayerName[] = [...layerModes.keys(), 'unknownLayer'];

export const layerNameOf = (devMode: string): LayerName => layersByMode.get(devMode) ?? 'unknownLayer';

export const emptyLayers = (): TopoLayer[] =>
  layerNames.map((name, index) => ({ index, name, members: [], ...createCounts() }));

/** Returns the modes of the devices in a layer, to filter a device list by them. */
export const modesOf = (layerName: string): string[] => layerModes.get(layerName as LayerName) ?? ['UNKNOWN'];

/** The named layer; one without devices when the network's topology was never read. */
export const layerOf = (layers: TopoLayer[] | null | undefined, name: LayerName): TopoLayer =>
  layers?.find((layer) => layer.name === name) ?? {
    index: layerNames.indexOf(name),
    name,
    members: [],
    ...createCounts(),
  };

/**
 * Counts a device in the list of device types, and in its layer: gateways, switches, access points and so on. Changes
 * both lists. `withClassList`: the list of types also counts the models of each type.
 */
export const addDeviceToLayer = (
  productTypeCountList: ProductTypeCount[],
  device: DeviceRecord,
  withClassList: boolean,
  layers: TopoLayer[],
): void => {
  const increments = addDeviceToTypeCounts(productTypeCountList, device, withClassList);
  const layer = layerOf(layers, layerNameOf(device.devMode));
  const { productClass, productType } = device;
  let member = layer.members.find((otherMember) => otherMember.productClass === productClass);
  if (!member) {
    const deviceType = plainModel(`${device.deviceType ?? productClass}`);
    member = { deviceType, productClass, productType, ...createCounts() };
    layer.members.push(member);
  }
  increase(member, increments);
  increase(layer, increments);
};

/** The counts of the named layer, or of all of them. */
export const getLayerSummary = (layers: TopoLayer[] | null | undefined, layerName?: LayerName): Counts =>
  sumCounts((layers ?? []).filter(({ name }) => !layerName || name === layerName));

/** The shape of the network: which of gateways and access points it has. */
export const topoTypeOf = (layers: TopoLayer[] | null | undefined): TopoType => {
  const hasGateway = layerOf(layers, 'gwLayer').totalCount > 0;
  const hasAp = layerOf(layers, 'apLayer').totalCount > 0;
  if (hasGateway) return hasAp ? 'vuap' : 'vu';
  return hasAp ? 'ap' : 'none';
};

/** Stands for a switch that the main device doesn't list. */
export const HIDDEN_SWITCH = 'virtual-LOQ';

export const withHiddenSwitch = (layers: TopoLayer[]): TopoLayer[] => {
  const counts: Counts = { onlineCount: 1, offlineCount: 0, totalCount: 1 };
  const member = { deviceType: HIDDEN_SWITCH, productClass: HIDDEN_SWITCH, productType: 'LOQ', ...counts };
  return layers.map((layer) => (layer.name === 'switchLayer' ? { ...layer, ...counts, members: [member] } : layer));
};
