import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { checkWifiConnect, readCurrentSsid } from '#/services/device/phoneWifi';
import { learnWifis } from './learnWifis';
import { OtherNetwork } from './ownNetwork';

type Network = Pick<NetworkRecord, 'lnid' | 'ssidList' | 'mainSsid'>;

/**
 * By network: the Wi-Fis that lead to its devices, as these have proved or the user says. The record doesn't know all of them: a colleague
 * may have renamed one, and customers have access points of their own.
 */
const ways = new Map<string, Set<string>>();

const waysTo = ({ lnid = '' }: Partial<Network>) => {
  const known = ways.get(lnid) ?? new Set();
  ways.set(lnid, known);
  return known;
};

/** `leads`: false for one on which another network's device has answered. */
export const noteWifi = (network: Partial<Network>, ssid: string, leads = true): void => {
  if (!leads) waysTo(network).delete(ssid);
  else if (ssid) waysTo(network).add(ssid);
};

/** Whether the phone is on a Wi-Fi that leads to the network. Any will do for one whose own are not known yet. */
export const isOnWifi = async (network: Network): Promise<boolean> => {
  const { ssidList, mainSsid } = network;
  const { success, code, linkSSID } = await checkWifiConnect(ssidList, mainSsid);
  return ssidList?.length || mainSsid ? success || waysTo(network).has(linkSSID) : code === 0;
};

/** Which Wi-Fi to join, in words, for a phone that is on none of the network's. Nothing where these are not known. */
export const whyNotOnWifi = async (network: Network): Promise<string | undefined> => {
  const { ssidList, mainSsid } = network;
  if (!(mainSsid || ssidList?.length) || (await isOnWifi(network))) return undefined;
  return (await checkWifiConnect(ssidList, mainSsid)).msg;
};

/** On other Wi-Fis somebody else's devices have the same addresses, and no password goes there. Phones needn't tell theirs. */
export const demandWifi = async (network: NetworkRecord): Promise<void> => {
  if (!(await readCurrentSsid()) || !(await whyNotOnWifi(network))) return;
  await learnWifis(network);
  const reason = await whyNotOnWifi(network);
  if (reason) throw new OtherNetwork(false, reason);
};
