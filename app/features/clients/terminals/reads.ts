import { useEffect, useState } from 'react';
import { sameMac } from '#/core/helpers/mac';
import { queryClient, readAhead, useRead } from '#/core/useRead';
import { getStaInfoList, type StaInfo, type StaListResult } from '#/model/clients/getStaInfoList';
import { getAllWirelessStaFilter } from '#/model/clients/staFilter';
import { readAtMainDevice } from '#/model/onSite/mainDeviceSession';
import { clientsKey, staFilterKey } from '#/model/readKeys';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getWifiMac, platformName } from '#/platform/phone';

// What several of these screens read.

const clientsOf = (network: NetworkRecord, fromNimbo: boolean, sn = '') => {
  const key = clientsKey(network, `${fromNimbo}`, sn);
  // Until the main device has reported, the cloud's own list is better than none.
  const show = (staList: StaInfo[]) =>
    queryClient.setQueryData<StaListResult>(key, (known) => known ?? { success: true, msg: '', staList });
  const read = () => getStaInfoList(network, fromNimbo, sn ? { sn } : undefined, false, show);
  return [key, () => (fromNimbo ? read() : readAtMainDevice(network, read))] as const;
};

/** Who is on the network, or on one device of it; `every`: read anew so often, in milliseconds. */
export const useClients = (network: NetworkRecord, fromNimbo: boolean, sn?: string, every?: number) =>
  useRead<StaListResult>(...clientsOf(network, fromNimbo, sn), every);

/** The same for a page that will open in a moment. */
export const askForClients = (network: NetworkRecord): Promise<void> => readAhead(...clientsOf(network, true));

/** Who may join which Wi-Fi. */
export const useFilters = (network: NetworkRecord, fromNimbo: boolean) =>
  useRead(staFilterKey(network, `${fromNimbo}`), () => getAllWirelessStaFilter(network, fromNimbo));

/** Whether a MAC is that of the phone in the user's hand. Only Android tells it, and not always. */
export const useIsOwn = () => {
  const [own, setOwn] = useState('');
  useEffect(() => {
    if (platformName === 'android') getWifiMac().then(setOwn, () => {});
  }, []);
  return (mac: string) => !!own && sameMac(mac, own);
};
