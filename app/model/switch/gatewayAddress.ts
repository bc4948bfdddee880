import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { getGwLayerDevices } from '#/model/devices/deviceFilters';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { leaderOf } from '#/model/devices/leader';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/**
 * Returns the MAC address of a network's gateway, which switches hear on their uplink. Returns undefined if there is
 * none, as when the main device is an access point behind another maker's router. Throws if the devices can't be read.
 */
export const gatewayAddress = async (network: NetworkRecord): Promise<string | undefined> => {
  const { masterList, gwLayerDevices = [], mainDeviceSn } = network;
  // Without `mastersInCloud`: on site the network's leader may be at another place.
  const knownMac = getGwLayerDevices([leaderOf({ masterList }) ?? [], gwLayerDevices].flat())[0]?.mac;
  if (knownMac) return knownMac;
  const { deviceList } = await ensureSuccess(readAtMainDevice(network, () => getDevicesList(network, false, {})));
  const gateways = getGwLayerDevices(deviceList);
  // If the main device is a router, access points of some versions say that they are routers, too.
  return (gateways.find(({ serialNumber }) => serialNumber === mainDeviceSn) ?? gateways[0])?.mac;
};
