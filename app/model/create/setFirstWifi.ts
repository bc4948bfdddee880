import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { makeChange } from '#/core/changes/writeAndVerify';
import type { StopFlag } from '#/core/helpers/time';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { atMainDevice } from '#/model/onSite/mainDeviceSession';
import { kestroReLogin } from '#/model/onSite/reLogin';
import { kestroSetWireless } from '#/model/onSite/wireless';
import { changeRadioPlan } from '#/model/settings/changeRadioPlan';
import { demandSsids, getWireless, keepSsids } from '#/model/settings/getWireless';
import { setWirelessConfig } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { setKestroFeatureLib } from '#/services/device/ability';
import { errorMessage, isRefusal } from '#/services/device/DeviceError';
import { joinChangedWifi, readCurrentSsid, wifiSsidLinkCheck } from '#/services/device/phoneWifi';
import { kestroGetWireless, type Radio, type Ssid } from '#/services/device/wireless';

export type FirstWifi = {
  ssidName: string;
  /** Empty: open to everybody. */
  password: string;
  /** The country of the radios, such as "DE". Without it they keep theirs. */
  country?: string;
  /** The names that the replaced Wi-Fi may have. If it has another one, another user has set it, and it stays. */
  replaces?: string[];
};

/**
 * - done: the devices have it, and the phone is on it;
 * - refused: nothing has changed, or it can't be seen yet; `msg` says why;
 * - notJoined: the phone is not on the new Wi-Fi; once the user has joined it, `isWifiSet` checks it.
 */
export type WifiOutcome = { state: 'done' | 'refused' | 'notJoined'; msg: string };

/** Returns the fields of the Wi-Fi that change: its name and its password. */
export const accessOf = ({
  ssidName,
  password,
}: FirstWifi): Pick<Ssid, 'ssidName' | 'password' | 'encryptionMode'> => ({
  ssidName,
  password,
  encryptionMode: password ? 'wpa_wpa2-psk' : 'open',
});

/** Throws if another user has set the network's Wi-Fi meanwhile. */
export const demandReplaced = (firstSsid: Ssid | undefined, { ssidName, replaces = [] }: FirstWifi) => {
  const [ssid] = replaces;
  if (!firstSsid || !ssid || [ssidName, ...replaces].includes(firstSsid.ssidName)) return;
  throw new Error(I18n.t('NetSceneSmart.wifiGone', { ssid }));
};

const radiosIn = (country: string): Radio[] => [
  { radioIndex: '1', type: '2.4G', country, enable: 'true' },
  { radioIndex: '2', type: '5G', country, enable: 'true' },
  { radioIndex: '3', type: '5G', country },
];

/** Whether the first of these Wi-Fis has the wanted name and password. */
const isFirst = (ssidList: Ssid[], wantedWifi: FirstWifi) => {
  const { ssidName, password } = accessOf(wantedWifi);
  return ssidList[0]?.ssidName === ssidName && (ssidList[0].password ?? '') === password;
};

const readWhetherSet = async (network: NetworkRecord, wantedWifi: FirstWifi) => {
  await kestroReLogin(network, 3, { stop: false }, undefined, false);
  const { ssidList = [] } = await kestroGetWireless(network);
  const isSet = isFirst(ssidList, wantedWifi);
  if (isSet) await keepSsids(network, ssidList, true);
  return isSet;
};

/** Returns whether this is the network's first Wi-Fi now, and keeps it on the record. Never throws. */
export const isWifiSet = (network: NetworkRecord, wantedWifi: FirstWifi): Promise<boolean> =>
  readWhetherSet(network, wantedWifi).catch((error) => {
    console.log('the Wi-Fi could not be read back', error);
    return false;
  });

/** Sets the Wi-Fi through the cloud. The country comes first: if that is refused, nothing has changed. */
const setThroughCloud = async (
  network: NetworkRecord,
  ssidList: Ssid[],
  wantedWifi: FirstWifi,
): Promise<WifiOutcome> => {
  const { country } = wantedWifi;
  try {
    if (country) await changeRadioPlan(network, { countryCode: country });
    const isSet = async () => isFirst(await getWireless(network, true, true), wantedWifi);
    await makeChange(() => ensureSuccess(setWirelessConfig(network, true, ssidList)), isSet);
    return { state: 'done', msg: '' };
  } catch (error) {
    return { state: 'refused', msg: reasonOf(error) ?? '' };
  }
};

/**
 * Adds a hint to `msg` if the phone is on a Wi-Fi with the wanted name. Customers often keep the name, so it may
 * be that of the old router.
 */
const withSameNameHint = async (msg: string, { ssidName: name }: FirstWifi) =>
  msg && (await readCurrentSsid()) === name ? sentences(msg, I18n.t('createNet2.sameName', { name })) : msg;

const NEW_WIFI_TIMEOUT_MS = 60000;

/**
 * Sets the network's first Wi-Fi at the main device. The phone loses the old Wi-Fi by that, joins the new one and reads
 * whether it is set. The result's `state` is "done", "refused" if the device still has its old Wi-Fi or can't be read,
 * or "notJoined" if the phone couldn't join the new one.
 */
const setOnSite = async (
  network: NetworkRecord,
  oldSsids: Ssid[],
  newSsids: Ssid[],
  wantedWifi: FirstWifi,
  stopFlag: StopFlag,
): Promise<WifiOutcome> => {
  const { ssidName, password, country } = wantedWifi;
  let msg = '';
  let isAnswered = true;
  try {
    const isGateway = network.mainProductType === 'VUX';
    // Only the international editions choose a country. There, gateways recognise applications with another library.
    if (country && isGateway) await setKestroFeatureLib(network);
    await kestroSetWireless(network, newSsids, country ? radiosIn(country) : []);
  } catch (error) {
    msg = errorMessage(error);
    if (isRefusal(error)) return { state: 'refused', msg };
    // The answer may have been lost with the Wi-Fi.
    isAnswered = false;
  }

  const oldName = oldSsids[0]?.ssidName ?? '';
  const pace = { until: Date.now() + NEW_WIFI_TIMEOUT_MS, stopFlag };
  const isFound = (await joinChangedWifi(ssidName, password, oldName, pace)) !== undefined;
  // If the old Wi-Fi has the same name, only the device can tell whether the phone is on the new one.
  const isOnWifi = (await wifiSsidLinkCheck(ssidName)) === 0;
  if (!isAnswered) {
    // If the phone finds the new Wi-Fi, the devices have it. If it is still on the old one, they didn't get the
    // request.
    await keepSsids(network, isFound ? newSsids : oldSsids, true);
    if (!isFound && !isOnWifi && oldName && (await readCurrentSsid()) === oldName) return { state: 'refused', msg };
  }
  if (!isOnWifi) return { state: 'notJoined', msg };

  try {
    return (await readWhetherSet(network, wantedWifi)) ? { state: 'done', msg: '' } : { state: 'refused', msg };
  } catch {
    return { state: 'refused', msg: await withSameNameHint(I18n.t('common.notSeenYet'), wantedWifi) };
  }
};

/**
 * Sets the name and password of the network's first Wi-Fi, through the cloud (`fromNimbo`) or on site, where the phone
 * then joins the new Wi-Fi. Never throws: `state` tells.
 */
export const setFirstWifi = async (
  network: NetworkRecord,
  wantedWifi: FirstWifi,
  fromNimbo = false,
  stopFlag: StopFlag = { stop: false },
): Promise<WifiOutcome> => {
  let oldSsids: Ssid[];
  try {
    oldSsids = await (fromNimbo ? demandSsids(network) : atMainDevice(network, () => getWireless(network, false)));
    demandReplaced(oldSsids[0], wantedWifi);
  } catch (error) {
    const msg = reasonOf(error) ?? '';
    return { state: 'refused', msg: fromNimbo || isRefusal(error) ? msg : await withSameNameHint(msg, wantedWifi) };
  }
  const [firstSsid, ...otherSsids] = oldSsids;
  const newSsids = [{ ...firstSsid, ...accessOf(wantedWifi) }, ...otherSsids];
  return fromNimbo
    ? setThroughCloud(network, newSsids, wantedWifi)
    : setOnSite(network, oldSsids, newSsids, wantedWifi, stopFlag);
};
