import { I18n } from '#/core/text/I18n';
import { demandFreeNumber, mostSsids, reservesGuestNumber } from '#/model/settings/ssidNumbers';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { isRefusal } from '#/services/device/DeviceError';
import { stampFor } from '#/services/device/stamp';
import {
  kestroGetWireless,
  kestroSetWirelessUrl,
  type Radio,
  type Ssid,
  type WirelessConfig,
} from '#/services/device/wireless';
import { keepOnRecord, type OnSiteNetwork } from './keepOnRecord';

/** Two below the written id, so that the device's document counts as the newer one. */
export const idToKeep = ({ configId }: WirelessConfig) => ({ wirelessConfigId: configId - 2 });

const GUEST_ID = '8';

const findFreeId = (network: OnSiteNetwork, takenIds: Set<string>, isGuest: boolean) => {
  if (isGuest && takenIds.has(GUEST_ID)) throw new Error(I18n.t('wifi.onlyOneGuestWifi'));
  if (isGuest) return GUEST_ID;
  return `${demandFreeNumber([...takenIds].map(Number), mostSsids(network), reservesGuestNumber(network))}`;
};

/**
 * Returns the wanted SSIDs. What they leave out stays as the current SSID with the same `wlanId` has it. SSIDs without
 * an id get a free one.
 */
const mergeSsids = (network: OnSiteNetwork, currentSsids: Ssid[], wantedSsids: Ssid[]): Ssid[] => {
  const takenIds = new Set(wantedSsids.map(({ wlanId }) => `${wlanId}`));
  return wantedSsids.map((ssid) => {
    if (ssid.wlanId) {
      const wlanId = `${ssid.wlanId}`;
      const currentSsid = currentSsids.find((otherSsid) => `${otherSsid.wlanId}` === wlanId);
      return { ...currentSsid, ...ssid, wlanId };
    }
    const wlanId = findFreeId(network, takenIds, ssid.isGuest === 'true');
    takenIds.add(wlanId);
    return { ...ssid, wlanId };
  });
};

/** Returns the fields of a network's record that describe its first SSID. */
export const mainSsidOf = ([firstSsid]: Ssid[]): Pick<
  NetworkRecord,
  'mainSsid' | 'encryptionMode' | 'ssidPassword'
> => ({
  mainSsid: firstSsid?.ssidName,
  encryptionMode: firstSsid?.encryptionMode,
  ssidPassword: firstSsid?.password,
});

/**
 * Replaces the network's Wi-Fis on site, and changes the given radios. Keeps the new list on the network's record even
 * if no answer comes, since the devices may have taken it.
 */
export const kestroSetWireless = async (network: OnSiteNetwork, ssidList: Ssid[], radioList: Radio[] = []) => {
  const document = stampFor(network, await kestroGetWireless(network));
  if (!ssidList.length) throw new Error(I18n.t('wifi.minNumber', { number: 1 }));
  const { ssidList: currentSsids = [] } = document;
  const newSsids = mergeSsids(network, currentSsids, ssidList);
  document.ssidList = newSsids;
  document.radioList = document.radioList?.map((radio) => ({
    ...radio,
    ...radioList.find(({ radioIndex }) => `${radioIndex}` === `${radio.radioIndex}`),
  }));
  const keepSsids = (ssids: Ssid[]) => keepOnRecord(network, { ...mainSsidOf(ssids), ssidList: ssids }, true);
  // The application may end before the devices answer, and they may have taken the list.
  await keepSsids(newSsids);
  try {
    await kestroSetWirelessUrl(network.mainDeviceUrl, network.kestroUserToken, document);
  } catch (error) {
    if (isRefusal(error)) await keepSsids(currentSsids);
    throw error;
  }
  await keepOnRecord(network, idToKeep(document), true);
  return true;
};
