import type { ImageSourcePropType } from 'react-native';
import { internetPicture } from '#/model/catalog/pictures';
import { deviceTypeImg } from '#/model/catalog/productCatalog';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDeviceBylayer } from '#/model/devices/deviceFilters';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getRealTopoData } from '#/model/topology/getRealTopoData';
import type { TopoNode } from '#/services/cloud/topology';

export type HomeTopoNode = Pick<TopoNode, 'name' | 'deviceSn' | 'productClass' | 'onlineStatus'> & {
  productClassImg: ImageSourcePropType;
  children: HomeTopoNode[];
  /** Only on the root, which is the Internet: the number of tiers. */
  level?: number;
  /** On the root, where the cloud knows them, with their units. */
  wanUpRate?: string;
  wanDownRate?: string;
};

export type HomeTree = { tree: HomeTopoNode; isAllOffline: boolean };

const toNode = (device: DeviceRecord): HomeTopoNode => ({
  name: device.aliasName,
  deviceSn: device.serialNumber,
  productClass: device.productClass,
  productClassImg: deviceTypeImg(device.productClass),
  onlineStatus: device.onlineStatus,
  children: [],
});

/** From the Internet down. */
const tierModes = [['ROUTER'], ['SWITCH'], ['AP', 'wiredBridge', 'wirelessBridge', 'UNKNOWN']];

/** How the devices hang together as far as their kinds tell: each tier on the first device of the one above. */
export const treeOfKinds = (devices: DeviceRecord[]): HomeTopoNode => {
  const tiers = tierModes
    .map((modes) => modes.flatMap((mode) => getDeviceBylayer(devices, mode).map(toNode)))
    .filter(({ length }) => length);
  tiers.forEach(([first], at) => {
    if (first) first.children = tiers[at + 1] ?? [];
  });
  const isOnline = devices.some(isOnlineNow);
  return {
    productClassImg: internetPicture(isOnline),
    children: tiers[0] ?? [],
    level: 1 + tiers.length,
  };
};

/** As far as the record tells. */
export const knownHomeTree = ({ deviceList = [] }: NetworkRecord): HomeTree => ({
  tree: treeOfKinds(deviceList),
  isAllOffline: !deviceList.some(isOnlineNow),
});

/** As the cloud has found it out, else by what is known of the devices. */
export const readHomeTree = async (network: NetworkRecord): Promise<HomeTree> => {
  const { data, isAllOffline } = await getRealTopoData(network);
  return data?.children.length ? { tree: data as HomeTopoNode, isAllOffline } : knownHomeTree(network);
};
