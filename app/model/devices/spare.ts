import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { fetchOvraappDeviceList } from '#/services/cloud/devices';
import { callInTenant } from '#/services/cloud/tenants';
import { CLOUD_FAILED } from './cloudDevices';
import type { DeviceList, DeviceListQuery } from './DeviceListQuery';
import type { DeviceRecord } from './DeviceRecord';
import { formatDevice } from './formatDevice';

// Nobody uses these today.

/**
 * Reads one page of the network's devices from the cloud, as `query` filters them. If it asks for the devices that are
 * "OFF", changes it to ask also for those that were never online. `master`: the main device, if it is known.
 */
export const getDevicesListFromNimbo1 = async (
  network: NetworkRecord,
  query: DeviceListQuery,
  master?: DeviceRecord | null,
): Promise<DeviceList> => {
  if (query.status === 'OFF') query.status = 'OFF,NEVER_ONLINE';
  const { page = 1, perPage = 300, status, productType, productClass } = query;
  const result = await callInTenant(network, () =>
    fetchOvraappDeviceList(network, { page, perPage, status, productType, productClass }),
  );
  if (!result.success) return { code: CLOUD_FAILED, msg: result.msg, deviceList: [], totalCount: 0 };
  const { deviceList = [], totalCount } = result;
  return {
    code: 0,
    msg: result.msg,
    deviceList: master ? deviceList.map((item) => formatDevice(item, master, true)) : deviceList,
    totalCount,
  };
};
