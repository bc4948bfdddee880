import { accepted } from '#/core/accepted';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The MAC address of a network's main device: switches hear it on their uplink. Fails when that device doesn't tell. */
export const mainAddress = async (network: NetworkRecord): Promise<string | undefined> => {
  const known = network.masterList?.[0]?.mac;
  if (known) return known;
  const { deviceList } = await accepted(readAtMainDevice(network, () => getDevicesList(network, false, {})));
  return deviceList.find(({ serialNumber }) => serialNumber === network.mainDeviceSn)?.mac;
};
