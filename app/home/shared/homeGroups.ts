import { isLedByHomeRouter, leaderOf } from '#/model/devices/leader';
import { GUEST_WLAN_ID } from '#/model/scene/config/initNewItem';
import { formatHomeWifiConfig, type HomeWifiGroup } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';

/** Whether a Wi-Fi's number says which group it is in. Behind a gateway, any Wi-Fi can have any number. */
const areNumbered = (network: NetworkRecord): boolean =>
  isLedByHomeRouter(network) || !(leaderOf(network) || network.productTypeCountList?.length);

/** The cloud says so in `isGuest`. Devices keep the guests' Wi-Fi under its number: their `guest` separates clients. */
const isForGuests = ({ isGuest, wlanId }: Ssid) => (isGuest ? isGuest === 'true' : Number(wlanId) === GUEST_WLAN_ID);

/**
 * Groups the network's Wi-Fis like a home's. Behind a gateway, the first one that isn't for guests is the family's, and
 * none is for smart devices.
 */
export const homeGroupsOf = (network: NetworkRecord, ssidList: Ssid[]): HomeWifiGroup[] => {
  // Copies them, because grouping changes some fields.
  const ssidCopies = ssidList.map((ssid) => ({ ...ssid }));
  if (areNumbered(network)) return formatHomeWifiConfig(ssidCopies);
  const [familySsid] = ssidCopies
    .filter((ssid) => !isForGuests(ssid))
    .sort((a, b) => Number(a.wlanId) - Number(b.wlanId));
  return formatHomeWifiConfig(ssidCopies, (ssid) => {
    if (isForGuests(ssid)) return 'guest';
    return ssid === familySsid ? 'master' : undefined;
  });
};

/** The numbers under which a home router keeps the Wi-Fis of a group. */
const numbers = { smart: [3, 4], guest: [7, 8], all: [1, 2, 3, 4, 7, 8] };

/** Whether a change of the whole group changes this Wi-Fi. */
export const isInGroup = (network: NetworkRecord, group: keyof typeof numbers, ssid: Ssid): boolean =>
  areNumbered(network)
    ? numbers[group].includes(Number(ssid.wlanId))
    : group === 'all' || (group === 'guest' && isForGuests(ssid));
