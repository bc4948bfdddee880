import { changeWifis, readWifi } from '#/features/netSettings';
import { formatHomeWifiConfig, type HomeWifiGroup, setWirelessConfig } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';

type HomeGuests = { guests: HomeWifiGroup; groups: HomeWifiGroup[] };

/** The guests' Wi-Fi of a home, among its others. */
export const readHomeGuests = async (network: NetworkRecord, fromNimbo: boolean): Promise<HomeGuests> => {
  const groups = formatHomeWifiConfig(await readWifi(network, fromNimbo));
  const guests = groups.find(({ type }) => type === 'guest') as HomeWifiGroup;
  return { guests, groups };
};

/** An SSID on both bands, or one for each. */
const isOfGuests = ({ wlanId }: Ssid) => [7, 8].includes(Number(wlanId));

/** Takes the guests' SSIDs away and leaves all others as they are. */
export const endHomeGuests = (network: NetworkRecord, fromNimbo: boolean) =>
  changeWifis(
    network,
    fromNimbo,
    (now) => now.filter((ssid) => !isOfGuests(ssid)),
    (ssidList) => setWirelessConfig(network, fromNimbo, ssidList),
  );
