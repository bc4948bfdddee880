import { isSsidOff } from '#/model/settings/ssidSigns';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';
import { homeGroupsOf } from './homeGroups';
import { routerTroubleOf } from './routerTrouble';

/** After a setup, the cloud may go on naming the router's factory Wi-Fi for a while. */
const SETTLING_MS = 5 * 60 * 1000;

const isOpen = ({ encryptionMode, ppskEnable }: Ssid) => encryptionMode === 'open' && ppskEnable !== 'true';

/** Returns the name of the family's Wi-Fi if it has no password, as after an interrupted setup. */
export const openWifiOf = (home: NetworkRecord): string | undefined => {
  const { createTime = 0, setUpAt = createTime } = home;
  if (routerTroubleOf(home) || Date.now() - setUpAt < SETTLING_MS) return undefined;
  const family = homeGroupsOf(home, home.ssidList ?? []).find(({ type }) => type === 'master');
  return family?.ssidList.find((ssid) => isOpen(ssid) && !isSsidOff(ssid))?.ssidName;
};
