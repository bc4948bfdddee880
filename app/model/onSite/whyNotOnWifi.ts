import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect, readCurrentSsid } from '#/services/device/phoneWifi';
import { learnWifis } from './learnWifis';
import { OtherNetwork } from './ownNetwork';

type Network = Pick<NetworkRecord, 'lnid' | 'ssidList' | 'mainSsid'>;

/**
 * By network: the Wi-Fis that lead to its devices, as these have proved or the user says. The record lacks some: a
 * colleague may have renamed one, and customers have access points of their own.
 */
const leadingSsids = new Map<string, Set<string>>();

const ssidsLeadingTo = ({ lnid = '' }: Partial<Network>) => {
  const ssids = leadingSsids.get(lnid) ?? new Set();
  leadingSsids.set(lnid, ssids);
  return ssids;
};

/**
 * Notes whether a Wi-Fi leads to the network. `leadsToNetwork`: false if another network's device has answered there.
 */
export const noteWifi = (network: Partial<Network>, ssid: string, leadsToNetwork = true): void => {
  if (!leadsToNetwork) ssidsLeadingTo(network).delete(ssid);
  else if (ssid) ssidsLeadingTo(network).add(ssid);
};

/** Whether the phone is on a Wi-Fi that leads to the network. If the network's Wi-Fis aren't known yet, any will do. */
export const isOnWifi = async (network: Network): Promise<boolean> => {
  const { ssidList, mainSsid } = network;
  const { success, code, linkSSID } = await checkWifiConnect(ssidList, mainSsid);
  const hasKnownSsids = ssidList?.length || mainSsid;
  return hasKnownSsids ? success || ssidsLeadingTo(network).has(linkSSID) : code === 0;
};

/**
 * Returns a text that says which Wi-Fi to join, or undefined if the phone is on one of the network's or none is known.
 */
export const whyNotOnWifi = async (network: Network): Promise<string | undefined> => {
  const { ssidList, mainSsid } = network;
  if (!(mainSsid || ssidList?.length) || (await isOnWifi(network))) return undefined;
  return (await checkWifiConnect(ssidList, mainSsid)).msg;
};

/**
 * Throws if the phone is on another network's Wi-Fi: devices there have the same addresses, and must not get the
 * password. Does nothing if the phone doesn't tell its Wi-Fi.
 */
export const demandWifi = async (network: NetworkRecord): Promise<void> => {
  if (!(await readCurrentSsid()) || !(await whyNotOnWifi(network))) return;
  await learnWifis(network);
  const reason = await whyNotOnWifi(network);
  if (reason) throw new OtherNetwork(false, reason);
};
