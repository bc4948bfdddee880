import { isCalledOff } from '#/core/changes/Canceled';
import { queryClient, useRead } from '#/core/useRead';
import { isKumaKov } from '#/model/catalog/deviceKinds';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import { isOnlineNow } from '#/model/devices/isOnlineNow';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { keyOfDevice } from '#/model/readKeys';
import { isRefusal } from '#/services/device/DeviceError';
import { kovGetHostName } from '#/services/device/kov/system';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import type { DevicePage } from './devicePage';
import { isRemoved } from './isRemoved';

/** The key of all reads of a device, on site and through the cloud. */
export const anyDeviceKey = keyOfDevice('device');

/** The beginning of all keys on a device's page. */
export const deviceKey = ({ item, fromNimbo }: Pick<DevicePage, 'item' | 'fromNimbo'>) =>
  anyDeviceKey(item, fromNimbo ? 'cloud' : 'site');

/** Returns both fields for a device's state. Answers have only one, and the other one must not keep its old value. */
const stateFields = (status: string) => ({ onlineStatus: status, status });

/** Reads the name from the router itself, because the main device may know an older one. */
const readRouterName = async ({ localIp = '', kestroSid, aliasName }: DeviceRecord) =>
  (kestroSid && (await kovGetHostName(localIp, kestroSid)).data) || aliasName;

type CurrentDevice = DeviceRecord & {
  /** Another user has removed the device from the network. */
  isGone?: boolean;
};

/**
 * Returns whether another user has removed the device from the network. Throws if that can't be read. Access points of
 * a controller ("FIT") never count as removed: while it is offline, the cloud doesn't list them.
 */
const isTakenAway = async (page: DevicePage) => page.item.apMode !== 'FIT' && (await isRemoved(page));

/** Returns the device with what was read of it. */
const updatedDevice = (item: DeviceRecord, data: DeviceRecord): DeviceRecord => {
  // Both are derived from `product`, which some answers lack.
  const { commonType, devMode } = data.product ? data : item;
  const device = { ...item, ...data, commonType, devMode };
  return { ...device, ...stateFields(device.onlineStatus) };
};

const readFromCloud = async (page: DevicePage): Promise<CurrentDevice> => {
  const { network, item } = page;
  const goneDevice: CurrentDevice = { ...item, ...stateFields('OFF'), isGone: true };
  const { code, msg, data, isRefused } = await getDeviceInfo(network, true, item.serialNumber);
  // The cloud doesn't describe a device that somebody else has added to a project of his own.
  if (isRefused && (await isTakenAway(page).catch(() => false))) return goneDevice;
  if (code !== 0 || !data) throw new Error(msg);
  // The cloud also describes devices outside the network, and then names another one or none.
  const isElsewhere = `${data.groupId}` !== `${network.nimboGroupId}`;
  if (isElsewhere && (await isTakenAway(page))) return goneDevice;
  return updatedDevice(item, data);
};

/** Reads the device from the network's main device. If that doesn't list it, the device counts as offline. */
const readOnSite = async ({ network, item }: DevicePage): Promise<DeviceRecord> => {
  const read = () => getDeviceInfo(network, false, item.serialNumber);
  let answer = await read();
  if (answer.code !== 0) {
    // Renews the main device's session if it has ended. Throws if the main device doesn't answer.
    await atMainDevice(network, kestroSysinfoUrl);
    answer = await read();
  }
  const { code, msg, data } = answer;
  if (code === 0 && data) {
    const device = updatedDevice(item, data);
    const isRouter = isKumaKov(item.productClass, item.softwareVersion);
    return isRouter ? { ...device, aliasName: await readRouterName(item) } : device;
  }
  // After a restart the main device knows no devices for a while, but it is online itself.
  if (item.serialNumber === network.mainDeviceSn) return { ...item, ...stateFields('ON') };
  // A message means that it couldn't look everywhere.
  if (msg) throw new Error(msg);
  return { ...item, ...stateFields('OFF') };
};

/** Reads a device as it is now, through the cloud or on site. Throws if its state can't be found out. */
export const readDevice = async (page: DevicePage): Promise<CurrentDevice> =>
  page.fromNimbo ? readFromCloud(page) : readOnSite(page);

const OFFLINE_POLL_MS = 10000;
const ONLINE_POLL_MS = 60000;

/**
 * Reads the device of a page, and reads it again every few seconds while it is offline, so that the page shows when it
 * is back. Stops if the read was refused, or if the user has given no password: then only a refresh reads again.
 */
export const useDevice = (page: DevicePage) => {
  const key = [...deviceKey(page), 'self'];
  const { data, error } = queryClient.getQueryState<CurrentDevice>(key) ?? {};
  // Not on site: the phone may be on another Wi-Fi by then, and would try to sign in there.
  const onlinePoll = page.fromNimbo ? ONLINE_POLL_MS : undefined;
  const mayRepeat = !isRefusal(error) && !isCalledOff(error);
  // Nobody waits for a device that has been removed.
  const isAwaited = !!error || !(data?.isGone || isOnlineNow(data ?? page.item));
  const interval = isAwaited ? OFFLINE_POLL_MS : onlinePoll;
  return useRead(key, () => readDevice(page), mayRepeat ? interval : undefined);
};
