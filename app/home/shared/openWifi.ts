import { isSsidOff } from '#/model/settings/ssidSigns';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { homeGroupsOf } from './homeGroups';
import { routerTrouble } from './routerThere';

/** Returns the name of the family's Wi-Fi if it has no password, as after an interrupted setup. */
export const openWifiOf = (home: NetworkRecord): string | undefined => {
  if (routerTrouble(home)) return undefined;
  const family = homeGroupsOf(home, home.ssidList ?? []).find(({ type }) => type === 'master');
  return family?.ssidList.find((ssid) => ssid.encryptionMode === 'open' && !isSsidOff(ssid))?.ssidName;
};
