import { useRead } from '#/core/useRead';
import { wifiKey } from '#/model/readKeys';
import { readSsids } from '#/model/settings/getWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { homeGroupsOf, isInGroup } from './homeGroups';

/** The Wi-Fis of a home in their groups; until they are read, as they were last. */
export const useHomeWifi = (network: NetworkRecord) => {
  const reading = useRead(wifiKey(network, 'home'), () => readSsids(network));
  // A record without any says nothing: they may never have been read.
  const known = network.ssidList?.length ? network.ssidList : undefined;
  const ssidList = reading.data ?? known;
  return {
    ...reading,
    groups: ssidList && homeGroupsOf(network, ssidList),
    /** Those that can put games first. */
    gameWifis: ssidList?.filter((ssid) => isInGroup(network, 'all', ssid)),
  };
};
