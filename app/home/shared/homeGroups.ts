import { hasHomeWifis, leaderOf } from '#/model/devices/leader';
import { formatHomeWifiConfig, type HomeWifiGroup } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';

/**
 * Whether the Wi-Fi can be in a home's groups. Where a home router leads, its number says which group it is in. Where a gateway
 * leads, others have these numbers, too: only the main one and the guests' count, and there is none for smart devices.
 */
export const isOfHome = (network: NetworkRecord, { wlanId, isGuest }: Ssid): boolean =>
  !leaderOf(network) || hasHomeWifis(network) || Number(wlanId) === 1 || isGuest === 'true';

/** Returns the network's Wi-Fis in a home's groups. */
export const homeGroupsOf = (network: NetworkRecord, ssidList: Ssid[]): HomeWifiGroup[] =>
  // Grouping them changes some fields.
  formatHomeWifiConfig(ssidList.filter((ssid) => isOfHome(network, ssid)).map((ssid) => ({ ...ssid })));
