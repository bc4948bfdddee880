import { useEffect, useState } from 'react';
import { readAtMainDevice } from '#/components/network/mainDeviceSession';
import { useRead } from '#/core/useRead';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getWifiMac, platformName } from '#/platform/phone';
import { getStaInfoList } from './getStaInfoList';
import { getAllWirelessStaFilter, sameMac } from './staFilter';

// What several of these screens read.

/** Who is on the network, or on one device of it. */
export const useClients = (network: NetworkRecord, fromNimbo: boolean, sn = '') =>
  useRead(['clients', network.lnid, `${fromNimbo}`, sn], () => {
    const read = () => getStaInfoList(network, fromNimbo, sn ? { sn } : undefined);
    return fromNimbo ? read() : readAtMainDevice(network, read);
  });

/** Who may join which Wi-Fi. */
export const useFilters = (network: NetworkRecord, fromNimbo: boolean) =>
  useRead(['staFilter', network.lnid, `${fromNimbo}`], () => getAllWirelessStaFilter(network, fromNimbo));

/** Whether a MAC is that of the phone in the user's hand. Only Android tells it, and not always. */
export const useIsOwn = () => {
  const [own, setOwn] = useState('');
  useEffect(() => {
    if (platformName === 'android') getWifiMac().then(setOwn, () => {});
  }, []);
  return (mac: string) => !!own && sameMac(mac, own);
};
