/*
 * Reads one page of up to 1000 switches of a network, through the cloud or in a session at the
 * main device, whichever the caller chose.
 */
import type { DeviceListQuery } from '#/model/devices/DeviceListQuery';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The network's switches, from the cloud or from its main device. */
export const _initDevListSwitch = async (
  network: NetworkRecord,
  fromNimbo: boolean,
): Promise<{ switchDevList: DeviceRecord[]; success: boolean; msg: string }> => {
  const query: DeviceListQuery = { productType: 'LOQ,FEP,SWITCH', page: 1, perPage: 1000 };
  const read = () => getDevicesList(network, fromNimbo, query);
  const { success, msg, deviceList } = await (fromNimbo ? read() : readAtMainDevice(network, read));
  // A failed read also gives an empty list, so callers must check `success` before they conclude
  // that there are no switches.
  return { switchDevList: success ? [...deviceList] : [], success, msg };
};
