import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { getGwLayerDevices } from '#/model/devices/deviceFilters';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { leaderOf } from '#/model/devices/leader';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/**
 * The MAC address of a network's gateway: switches hear it on their uplink. The main device may be an access point behind
 * another maker's router: then there is none. Fails when the devices can't be read.
 */
export const gatewayAddress = async (network: NetworkRecord): Promise<string | undefined> => {
  const { masterList, gwLayerDevices = [], mainDeviceSn } = network;
  // On site the network's leader may be at another place.
  const known = getGwLayerDevices([leaderOf({ masterList }) ?? [], gwLayerDevices].flat())[0]?.mac;
  if (known) return known;
  const { deviceList } = await ensureSuccess(readAtMainDevice(network, () => getDevicesList(network, false, {})));
  const gateways = getGwLayerDevices(deviceList);
  // Access points of some versions pass for routers, too, when the main device is one.
  return (gateways.find(({ serialNumber }) => serialNumber === mainDeviceSn) ?? gateways[0])?.mac;
};
