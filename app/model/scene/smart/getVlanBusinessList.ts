import { atCloud } from '#/model/cloud/atCloud';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type BusinessMapEntry, getSmartSceneBusiness } from '#/services/cloud/businessMap';
import { demandList } from '#/services/cloud/cloudCall';
import { INNER_VLAN, IPTV_NAME } from '../config/sceneDefaults';

/** Returns the network's businesses, sorted by VLAN, and its devices. Throws if they can't be read. */
export const getVlanBusinessList = async (
  network: NetworkRecord,
): Promise<{ businessList: BusinessMapEntry[]; deviceList: DeviceRecord[] }> => {
  const [map, devices] = await Promise.all([
    atCloud(network, getSmartSceneBusiness),
    getDevicesList(network, true, { page: 1, perPage: 1000 }),
  ]);
  if (!devices.success) throw new Error(devices.msg);
  const businessList = demandList(map.data)
    .filter(({ desc, vlanId }) => desc !== IPTV_NAME && Number(vlanId) !== INNER_VLAN)
    .sort((a, b) => Number(a.vlanId) - Number(b.vlanId));
  return { businessList, deviceList: devices.deviceList };
};
