import { atMainDevice } from '#/components/network/mainDeviceSession';
import { queryClient, useRead } from '#/core/useRead';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDeviceInfo } from '#/model/devices/getDevicesList';
import { isRefusal } from '#/services/device/DeviceError';
import { kestroSysinfoUrl } from '#/services/device/systemInfo';
import type { DevicePage } from './devicePage';

/** The reads of a device's page begin with it. */
export const deviceKey = ({ item, fromNimbo }: Pick<DevicePage, 'item' | 'fromNimbo'>) => [
  'device',
  item.serialNumber,
  fromNimbo ? 'cloud' : 'site',
];

const state = (status: 'ON' | 'OFF') => ({ onlineStatus: status, status });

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
  return { ...item, ...data, commonType, devMode };
};

const EVERY = 10000;

/** The device of a page. While it is away it is looked for, so that the page shows when it is back. */
export const useDevice = (page: DevicePage) => {
  const key = [...deviceKey(page), 'self'];
  const { data, error } = queryClient.getQueryState<DeviceRecord>(key) ?? {};
  const isSettled = error ? isRefusal(error) : (data ?? page.item).onlineStatus === 'ON';
  return useRead(key, () => readDevice(page), isSettled ? undefined : EVERY);
};
