import { byTypeOrder, isOf } from '#/core/productTypes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { DeviceRecord } from './DeviceRecord';
import { onlineFirst } from './deviceFilters';
import { isOnlineNow } from './isOnlineNow';

// A network may mix home routers, gateways and access points. Its leader decides how the whole network is treated.

const wasNeverOnline = ({ onlineStatus }: DeviceRecord) => Number(onlineStatus === 'NEVER_ONLINE');

/** A gateway leads while it is offline, too, but not before it has been connected. */
const byRank = (a: DeviceRecord, b: DeviceRecord) =>
  wasNeverOnline(a) - wasNeverOnline(b) || byTypeOrder(a, b) || onlineFirst(a, b);

type MainDevices = Pick<NetworkRecord, 'masterList' | 'mastersInCloud'>;

/** Returns the main device that leads the network, or undefined if none is known. */
export const leaderOf = ({ masterList = [], mastersInCloud = [] }: MainDevices): DeviceRecord | undefined =>
  [...masterList, ...mastersInCloud].sort(byRank)[0];

/**
 * Returns the other main devices that are online. Each leads a part of the network, which obeys no other main device.
 * While one is offline, its devices follow another. Access points don't count: they elect their leader, so the one that
 * answers may have taken the place of the listed one.
 */
export const otherMasters = ({ mainDeviceSn, mastersInCloud = [] }: NetworkRecord): DeviceRecord[] =>
  // Until a main device has answered, nobody knows which are the others.
  mastersInCloud.filter(
    (device) =>
      mainDeviceSn && device.serialNumber !== mainDeviceSn && isOnlineNow(device) && !isOf(device.productType, 'AP'),
  );

type Devices = MainDevices & { productTypeCountList?: { productType: string }[] };

/** Falls back to the device counts, for networks whose main devices haven't been read. */
const leadingType = (network: Devices) =>
  (leaderOf(network) ?? [...(network.productTypeCountList ?? [])].sort(byTypeOrder)[0])?.productType ?? '';

/** Whether a device of one of these types leads the network. */
export const isLedBy = (network: Devices, ...productTypes: string[]): boolean =>
  productTypes.includes(leadingType(network));

/** Whether the network is a home's: it has no plan with VLANs, and fewer programmes. */
export const isLedByHomeRouter = (network: Devices): boolean => isOf(leadingType(network), 'homeRouter');

/** Whether the home editions show the network: it has a home router, or no device yet. */
export const isShownAtHome = ({ productTypeCountList }: Devices): boolean =>
  !productTypeCountList?.length || productTypeCountList.some(({ productType }) => productType === 'WIM');

/** Whether the network's Wi-Fis are edited on the home router's own pages, such as `HomeWifiList`. */
export const hasHomeWifis = (network: Devices): boolean => isLedBy(network, 'WIM');

/** Sorts a network's gateways: the leader first, then by type. */
export const leaderFirst = (network: MainDevices, gateways: DeviceRecord[]): DeviceRecord[] => {
  const leaderSn = leaderOf(network)?.serialNumber;
  const isLeader = ({ serialNumber }: DeviceRecord) => Number(serialNumber === leaderSn);
  return [...gateways].sort((a, b) => isLeader(b) - isLeader(a) || byRank(a, b));
};
