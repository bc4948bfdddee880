import { useRead } from '#/core/useRead';
import { wifiKey } from '#/model/readKeys';
import { readSsids } from '#/model/settings/getWireless';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { homeGroupsOf, isInGroup } from './homeGroups';

/** Returns a home's Wi-Fis in their groups; until they are read, the last known ones. */
export const useHomeWifi = (network: NetworkRecord) => {
  const query = useRead(wifiKey(network, 'home'), () => readSsids(network));
  // A record without any says nothing: they may never have been read.
  const knownSsids = network.ssidList?.length ? network.ssidList : undefined;
  const ssidList = query.data ?? knownSsids;
  return {
    ...query,
    groups: ssidList && homeGroupsOf(network, ssidList),
    /** Wi-Fis that can give games priority. */
    gameWifis: ssidList?.filter((ssid) => isInGroup(network, 'all', ssid)),
  };
};
