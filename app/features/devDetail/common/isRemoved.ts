import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { getDevicesList } from '#/model/devices/getDevicesList';
import type { DevicePage } from './devicePage';

/** Returns whether the network lacks the device now. Throws if that can't be read. */
export const isRemoved = async ({ network, fromNimbo, item }: Pick<DevicePage, 'network' | 'fromNimbo' | 'item'>) => {
  // The stored list may be from before.
  store.dispatch(appActions.clearCloudDeviceList());
  const { success, msg, deviceList } = await getDevicesList(network, fromNimbo);
  if (!success) throw new Error(msg);
  return !deviceList.some(({ serialNumber }) => serialNumber === item.serialNumber);
};
