import { changeWifis, readWifi } from '#/features/netSettings';
import { formatHomeWifiConfig, type HomeWifiGroup, setWirelessConfig } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Ssid } from '#/services/device/wireless';

type HomeGuests = { guests: HomeWifiGroup; groups: HomeWifiGroup[] };

export const readHomeGuests = async (network: NetworkRecord, fromNimbo: boolean): Promise<HomeGuests> => {
  const groups = formatHomeWifiConfig(await readWifi(network, fromNimbo));
  const guests = groups.find(({ type }) => type === 'guest') as HomeWifiGroup;
  return { guests, groups };
};

/** The guests have one SSID on both bands, or one for each. */
const isOfGuests = ({ wlanId }: Ssid) => [7, 8].includes(Number(wlanId));

/** Deletes the guests' SSIDs and leaves all others as they are. */
export const endHomeGuests = (network: NetworkRecord, fromNimbo: boolean) =>
  changeWifis(
    network,
    fromNimbo,
    (currentSsids) => currentSsids.filter((ssid) => !isOfGuests(ssid)),
    (ssidList) => setWirelessConfig(network, fromNimbo, ssidList),
  );
