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

/** All that is read of a device, on site and through the cloud. */
export const anyDeviceKey = keyOfDevice('device');

/** The reads of a device's page begin with it. */
export const deviceKey = ({ item, fromNimbo }: Pick<DevicePage, 'item' | 'fromNimbo'>) =>
  anyDeviceKey(item, fromNimbo ? 'cloud' : 'site');

/** Who is asked decides which of the two fields an answer has. The other one must not stay as it was. */
const state = (status: string) => ({ onlineStatus: status, status });

/** A router's own word: its main device may know an older name. */
const nameOfRouter = async ({ localIp = '', kestroSid, aliasName }: DeviceRecord) =>
  (kestroSid && (await kovGetHostName(localIp, kestroSid)).data) || aliasName;

/** The device as it is now. Fails when nobody can tell. */
export const readDevice = async ({ network, fromNimbo, item }: DevicePage): Promise<DeviceRecord> => {
  const read = () => getDeviceInfo(network, fromNimbo, item.serialNumber);
  let { code, msg, data } = await read();
  if (code !== 0) {
    if (fromNimbo) throw new Error(msg);
    // The main device may not know it, or not answer at all: perhaps because the session has ended.
    await atMainDevice(network, kestroSysinfoUrl);
    ({ code, msg, data } = await read());
    // After a restart it knows no others for a while, but it is there itself.
    if (code !== 0 && item.serialNumber === network.mainDeviceSn) return { ...item, ...state('ON') };
    // Where it says why, it could not look everywhere.
    if (code !== 0 && msg) throw new Error(msg);
  }
  if (code !== 0 || !data) return { ...item, ...state('OFF') };
  // Both are worked out from `product`, which not every answer holds.
  const { commonType, devMode } = data.product ? data : item;
  const device = { ...item, ...data, commonType, devMode };
  if (!fromNimbo && isKumaKov(item.productClass, item.softwareVersion)) device.aliasName = await nameOfRouter(item);
  return { ...device, ...state(device.onlineStatus) };
};

const OFFLINE_POLL_MS = 10000;
const ONLINE_POLL_MS = 60000;

/**
 * The device of a page. While it is away it is looked for, so that the page shows when it is back. Who gave no password for it
 * isn't asked again before he has it read anew.
 */
export const useDevice = (page: DevicePage) => {
  const key = [...deviceKey(page), 'self'];
  const { data, error } = queryClient.getQueryState<DeviceRecord>(key) ?? {};
  // On site the phone may be elsewhere by then, and would begin with a login there.
  const calm = page.fromNimbo ? ONLINE_POLL_MS : undefined;
  const isOver = isRefusal(error) || isCalledOff(error);
  const isThere = !error && isOnlineNow(data ?? page.item);
  return useRead(key, () => readDevice(page), isOver ? undefined : isThere ? calm : OFFLINE_POLL_MS);
};
