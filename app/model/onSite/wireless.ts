import { I18n } from '#/core/text/I18n';
import { noteWritten, withOthersChanges } from '#/model/settings/othersChanges';
import { stamp, stampFor } from '#/services/device/stamp';
import {
  kestroGetWireless,
  kestroSetWirelessUrl,
  type Radio,
  type Ssid,
  setFowardType,
  type WirelessConfig,
} from '#/services/device/wireless';
import { keepOnRecord, type OnSiteNetwork } from './keepOnRecord';

/** Two below the written id, so that the device's document counts as the newer one. */
const idToKeep = ({ configId }: WirelessConfig) => ({ wirelessConfigId: configId - 2 });

const GUEST_ID = '8';

/** The new list: each entry laid over the present one of the same `wlanId`; entries without an id get a free one. */
const mergeSsids = (present: Ssid[], wanted: Ssid[]): Ssid[] => {
  const taken = new Set(wanted.map(({ wlanId }) => `${wlanId}`));
  const freeId = (isGuest: boolean) => {
    if (isGuest && taken.has(GUEST_ID)) throw new Error(I18n.t('wifi.onlyOneGuestWifi'));
    if (isGuest) return GUEST_ID;
    let id = 1;
    while (taken.has(`${id}`) || `${id}` === GUEST_ID) id++;
    return `${id}`;
  };
  return wanted.map((ssid) => {
    if (ssid.wlanId) {
      const wlanId = `${ssid.wlanId}`;
      return { ...present.find((one) => `${one.wlanId}` === wlanId), ...ssid, wlanId };
    }
    const wlanId = freeId(ssid.isGuest === 'true');
    taken.add(wlanId);
    return { ...ssid, wlanId };
  });
};

/** The first SSID stands for its network: the fields that the network's record has for it. */
export const mainSsidOf = ([first]: Ssid[]) => ({
  mainSsid: first?.ssidName,
  encryptionMode: first?.encryptionMode,
  ssidPassword: first?.password,
});

/**
 * Makes the given SSIDs the network's whole list, but for what others have changed since it was read; radios are changed
 * where the device has them.
 */
export const kestroSetWireless = async (network: OnSiteNetwork, ssidList: Ssid[], radioList: Radio[] = []) => {
  const document = stampFor(network, await kestroGetWireless(network));
  const present = document.ssidList ?? [];
  document.ssidList = mergeSsids(present, withOthersChanges(network.lnid, present, ssidList));
  if (!document.ssidList.length) throw new Error(I18n.t('wifi.minNumber', { number: 1 }));
  document.radioList = document.radioList?.map((radio) => ({
    ...radio,
    ...radioList.find(({ radioIndex }) => `${radioIndex}` === `${radio.radioIndex}`),
  }));
  await kestroSetWirelessUrl(network.mainDeviceUrl, network.kestroUserToken, document);
  noteWritten(network.lnid, ssidList);

  const { ssidList: written } = document;
  await keepOnRecord(network, { ...idToKeep(document), ...mainSsidOf(written), ssidList: written }, true);
  return true;
};

/** Lets the clients of every SSID be bridged ("bridge") or routed ("nat"). */
export const kestroSetWirelessFowardType = async (network: OnSiteNetwork, fowardType: string) => {
  const document = stamp(await kestroGetWireless(network));
  setFowardType(document, fowardType);
  await kestroSetWirelessUrl(network.mainDeviceUrl, network.kestroUserToken, document, 'utils.invalidOperateNowTip');
  await keepOnRecord(network, idToKeep(document), true);
  return true;
};
