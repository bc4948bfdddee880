/*
 * Asks for a single page of 1000 devices and turns what comes back into the network's counts,
 * spread into the result; a failed read returns its message and no counts.
 */
import { getDevicesList } from '#/model/devices/getDevicesList';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { type Topology, topologyOf } from './topologyOf';

/** Reads the network's devices and counts them into types and layers. */
export const buildTopoInfo = async (
  network: NetworkRecord,
  fromNimbo = true,
  withClassList = false,
): Promise<({ success: true; msg: string } & Topology) | { success: false; msg: string }> => {
  const { success, msg, deviceList } = await getDevicesList(network, fromNimbo, { page: 1, perPage: 1000 });
  return success ? { success, msg: '', ...topologyOf(deviceList, withClassList) } : { success, msg };
};
