import { I18n } from '#/core/text/I18n';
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

/** Lays each wanted SSID over the present one with the same `wlanId`. SSIDs without an id get a free one. */
const mergeSsids = (currentSsids: Ssid[], wantedSsids: Ssid[]): Ssid[] => {
  const taken = new Set(wantedSsids.map(({ wlanId }) => `${wlanId}`));
  const freeId = (isGuest: boolean) => {
    if (isGuest && taken.has(GUEST_ID)) throw new Error(I18n.t('wifi.onlyOneGuestWifi'));
    if (isGuest) return GUEST_ID;
    let id = 1;
    while (taken.has(`${id}`) || `${id}` === GUEST_ID) id++;
    return `${id}`;
  };
  return wantedSsids.map((ssid) => {
    if (ssid.wlanId) {
      const wlanId = `${ssid.wlanId}`;
      return { ...currentSsids.find((otherSsid) => `${otherSsid.wlanId}` === wlanId), ...ssid, wlanId };
    }
    const wlanId = freeId(ssid.isGuest === 'true');
    taken.add(wlanId);
    return { ...ssid, wlanId };
  });
};

/** Returns the fields of a network's record that describe its first SSID. */
export const mainSsidOf = ([firstSsid]: Ssid[]) => ({
  mainSsid: firstSsid?.ssidName,
  encryptionMode: firstSsid?.encryptionMode,
  ssidPassword: firstSsid?.password,
});

/** Replaces the network's SSIDs. Changes those of the given radios that the device has. */
export const kestroSetWireless = async (network: OnSiteNetwork, ssidList: Ssid[], radioList: Radio[] = []) => {
  const document = stampFor(network, await kestroGetWireless(network));
  if (!ssidList.length) throw new Error(I18n.t('wifi.minNumber', { number: 1 }));
  const { ssidList: currentSsids = [] } = document;
  const written = mergeSsids(currentSsids, ssidList);
  document.ssidList = written;
  document.radioList = document.radioList?.map((radio) => ({
    ...radio,
    ...radioList.find(({ radioIndex }) => `${radioIndex}` === `${radio.radioIndex}`),
  }));
  const keep = (list: Ssid[]) => keepOnRecord(network, { ...mainSsidOf(list), ssidList: list }, true);
  // The application may end before the devices answer, and they may have taken the list.
  await keep(written);
  try {
    await kestroSetWirelessUrl(network.mainDeviceUrl, network.kestroUserToken, document);
  } catch (error) {
    if (isRefusal(error)) await keep(currentSsids);
    throw error;
  }
  await keepOnRecord(network, idToKeep(document), true);
  return true;
};
