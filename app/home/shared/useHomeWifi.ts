import { useRead } from '#/core/useRead';
import { wifiKey } from '#/model/readKeys';
import { demandSsids, keepSsids } from '#/model/settings/getWireless';
import { formatHomeWifiConfig } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

const read = async (network: NetworkRecord) => {
  const ssidList = await demandSsids(network);
  await keepSsids(network, ssidList, true);
  return ssidList;
};

/** The Wi-Fis of a home in their groups; until they are read, as they were last. */
export const useHomeWifi = (network: NetworkRecord) => {
  const reading = useRead(wifiKey(network, 'home'), () => read(network));
  // A record without any says nothing: they may never have been read.
  const known = network.ssidList?.length ? network.ssidList : undefined;
  const ssidList = reading.data ?? known;
  // Grouping them changes some fields.
  return { ...reading, groups: ssidList && formatHomeWifiConfig(ssidList.map((ssid) => ({ ...ssid }))) };
};
