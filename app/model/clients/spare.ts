/*
 * Wraps the network's block list in calls that add several clients, look one up or take one off,
 * and passes on the MAC formatter under a second name.
 */
import { formatMac, sameMac } from '#/core/helpers/mac';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { changeBlackList, demandBlackList, setBlocked } from './blackList';
import { type MacEntry, readNetworkFilter } from './staFilter';

// Nobody uses these today.

export const addStaToBlackList = (network: NetworkRecord, _fromNimbo: unknown, addedClients: MacEntry[]) =>
  changeBlackList(network, (list) => [
    ...list.filter((client) => !addedClients.some(({ mac }) => sameMac(client.mac, mac))),
    ...addedClients,
  ]);

export const getDeviceIsBlack = async (network: NetworkRecord, mac: string): Promise<boolean> => {
  // Asks the cloud, not the main device. Any failure gives an empty list, so false means either
  // that the client isn't listed or that the list couldn't be had.
  const list = await readNetworkFilter(network, true)
    .then(demandBlackList)
    .catch(() => []);
  return list.some((client) => sameMac(client.mac, mac));
};

/** Whether the client is off the list now. */
export const removeDeviceFromBlack = async (network: NetworkRecord, _name: unknown, mac: string): Promise<boolean> =>
  (await setBlocked(network, true, { mac, name: '' }, false)).success;

/** The cloud's notation of a MAC with colons. */
export const toNewMac = formatMac;
