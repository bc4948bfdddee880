import { useEffect, useState } from 'react';
import { sameMac } from '#/core/helpers/mac';
import { queryClient, readAhead, useRead } from '#/core/useRead';
import { getStaInfoList, type StaInfo, type StaListResult } from '#/model/clients/getStaInfoList';
import { getAllWirelessStaFilter } from '#/model/clients/staFilter';
import { learnWifis } from '#/model/onSite/learnWifis';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { isOnWifi } from '#/model/onSite/whyNotOnWifi';
import { clientsKey, staFilterKey } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { networkStore } from '#/model/store/networkStore';
import { getWifiMac, platformName } from '#/platform/phone';
import { wifi } from '#/platform/wifi';
import { readCurrentSsid } from '#/services/device/phoneWifi';

// What several of these screens read.

/** Returns the key and the function with which `useRead` reads the clients. */
const clientsQuery = (network: NetworkRecord, fromNimbo: boolean, sn = '') => {
  const key = clientsKey(network, `${fromNimbo}`, sn);
  // Until the main device has reported, the cloud's own list is better than none.
  const showIfEmpty = (staList: StaInfo[]) =>
    queryClient.setQueryData<StaListResult>(key, (shownResult) => shownResult ?? { success: true, msg: '', staList });
  const read = () => getStaInfoList(network, fromNimbo, sn ? { sn } : undefined, false, showIfEmpty);
  return [key, () => (fromNimbo ? read() : readAtMainDevice(network, read))] as const;
};

/** Reads the clients of the network, or of one device. `every`: interval in milliseconds. */
export const useClients = (network: NetworkRecord, fromNimbo: boolean, sn?: string, every?: number) =>
  useRead<StaListResult>(...clientsQuery(network, fromNimbo, sn), every);

/** Reads the clients ahead, for a page that is about to open. */
export const readClientsAhead = (network: NetworkRecord): Promise<void> => readAhead(...clientsQuery(network, true));

/** Reads who may join which Wi-Fi. */
export const useFilters = (network: NetworkRecord, fromNimbo: boolean) =>
  useRead(staFilterKey(network, `${fromNimbo}`), () => getAllWirelessStaFilter(network, fromNimbo));

/** Whether another of the user's networks has this Wi-Fi, as in chains of shops. */
const isSharedWifi = (network: NetworkRecord, ssid: string) => {
  const hasWifi = ({ lnid, mainSsid, ssidList }: NetworkRecord) =>
    lnid !== network.lnid && (mainSsid === ssid || !!ssidList?.some(({ ssidName }) => ssidName === ssid));
  return networkStore.queryNetwork({ filter: hasWifi }).length > 0;
};

/**
 * Returns the phone's address, or an empty text if it may be on another network's Wi-Fi, which can use the same
 * addresses.
 */
const readOwnIp = async (network: NetworkRecord): Promise<string> => {
  const knowsWifis = () => !!(network.mainSsid || network.ssidList?.length);
  if (!knowsWifis()) await learnWifis(network);
  if (!knowsWifis() || !(await isOnWifi(network))) return '';
  return isSharedWifi(network, await readCurrentSsid()) ? '' : wifi.getIP();
};

/**
 * Returns a function that tells whether a client is the phone in the user's hand, by its address, as Android hides its
 * MAC from applications. `clients`: the phone's address is read again when they change.
 */
export const useIsOwn = (network: NetworkRecord, clients?: unknown) => {
  const [phoneAddresses, setPhoneAddresses] = useState({ mac: '', ip: '' });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the phone may have changed its Wi-Fi since the last list
  useEffect(() => {
    if (platformName !== 'android') return;
    Promise.all([getWifiMac(), readOwnIp(network)]).then(
      ([mac, ip]) => setPhoneAddresses({ mac, ip }),
      () => {},
    );
  }, [network.lnid, clients]);
  return ({ mac, userIp, ip }: Pick<StaInfo, 'mac' | 'userIp' | 'ip'>) =>
    (!!phoneAddresses.mac && sameMac(mac, phoneAddresses.mac)) ||
    (!!phoneAddresses.ip && (userIp || ip) === phoneAddresses.ip);
};
