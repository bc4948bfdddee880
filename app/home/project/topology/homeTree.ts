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
  /** Only on the root, with its unit, if the cloud knows it. */
  wanUpRate?: string;
  wanDownRate?: string;
};

export type HomeTree = { tree: HomeTopoNode; isAllOffline: boolean };

const nodeOf = (device: DeviceRecord): HomeTopoNode => ({
  name: device.aliasName,
  deviceSn: device.serialNumber,
  productClass: device.productClass,
  productClassImg: deviceTypeImg(device.productClass),
  onlineStatus: device.onlineStatus,
  children: [],
});

/** From the Internet down. */
const tierModes = [['ROUTER'], ['SWITCH'], ['AP', 'wiredBridge', 'wirelessBridge', 'UNKNOWN']];

/**
 * Builds the tree from the kinds of devices alone: routers, below them switches, then all others. Each tier is
 * connected to the first device of the tier above.
 */
export const guessTree = (devices: DeviceRecord[]): HomeTopoNode => {
  const tiers = tierModes
    .map((modes) => modes.flatMap((mode) => getDeviceBylayer(devices, mode).map(nodeOf)))
    .filter(({ length }) => length);
  tiers.forEach(([firstNode], index) => {
    if (firstNode) firstNode.children = tiers[index + 1] ?? [];
  });
  const isOnline = devices.some(isOnlineNow);
  return {
    productClassImg: internetPicture(isOnline),
    children: tiers[0] ?? [],
    level: 1 + tiers.length,
  };
};

/** Returns the tree that the home's record suggests. */
export const recordedTreeOf = ({ deviceList = [] }: NetworkRecord): HomeTree => ({
  tree: guessTree(deviceList),
  isAllOffline: !deviceList.some(isOnlineNow),
});

/** Reads the tree from the cloud, or builds it from the record if the cloud has none. */
export const readHomeTree = async (network: NetworkRecord): Promise<HomeTree> => {
  const { data, isAllOffline } = await getRealTopoData(network);
  return data?.children.length ? { tree: data as HomeTopoNode, isAllOffline } : recordedTreeOf(network);
};
