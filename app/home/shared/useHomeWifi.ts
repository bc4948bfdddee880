import { useRead } from '#/core/useRead';
import { getWireless } from '#/model/settings/getWireless';
import { formatHomeWifiConfig } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The Wi-Fis of a home in their groups; until they are read, as they were last. */
export const useHomeWifi = (network: NetworkRecord) => {
  const read = useRead(['wifi', network.lnid, 'home'], () => getWireless(network, true, true));
  const ssidList = read.data ?? network.ssidList;
  // Grouping them changes some fields.
  return { ...read, groups: ssidList && formatHomeWifiConfig(ssidList.map((ssid) => ({ ...ssid }))) };
};
