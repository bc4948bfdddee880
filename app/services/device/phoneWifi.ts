import { poll } from '#/core/helpers/poll';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { overlays } from '#/core/overlays';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { canOpenLink, openLink } from '#/platform/links';
import * as phone from '#/platform/phone';
import { wifi } from '#/platform/wifi';

/** Returns true if the phone doesn't tell. */
export const isWiFiEnabled = () => wifi.isWiFiEnabled().catch(() => true);
export const setWiFiEnable = (on: boolean) => wifi.setEnabled(on);
/** The Wi-Fis of the last scan, as JSON text: `[{SSID, level, capabilities}]`. */
export const loadWifiList = () => wifi.loadWifiList();
export const reScanAndLoadWifiList = () => wifi.reScanAndLoadWifiList();

const isKnown = (ssid: string) => !!ssid && !ssid.includes('unknown ssid');
const isAddress = (ip: string) => !!ip && ip !== '0.0.0.0';

/** The SSID that the phone is on, empty when there is none or the phone does not tell. */
export const readCurrentSsid = async (): Promise<string> => {
  const ssid = await wifi.getSSID().catch(() => '');
  return isKnown(ssid) ? ssid : '';
};

export const checkAndroidIp = async () => isAddress(await wifi.getIP().catch(() => ''));

/** 0: on that Wi-Fi with an address; 1: no address; 2: on another Wi-Fi. */
export const wifiSsidLinkCheck = async (ssid: string): Promise<0 | 1 | 2> => {
  if (!(await checkAndroidIp())) return 1;
  return (await readCurrentSsid()) === ssid && ssid ? 0 : 2;
};

const JOIN_WAIT_MS = 6000;
const MAX_ADDRESS_READS = 4;

/**
 * Joins a Wi-Fi. Returns 0: joined, with an address; 1: not found or not reached, which may change soon; 2: no address
 * in time; 3: the phone is on another Wi-Fi.
 */
export const wifiFindAndConnect = async (ssid: string, password: string, wait?: number): Promise<0 | 1 | 2 | 3> => {
  if ((await wifiSsidLinkCheck(ssid)) === 0) return 0;
  const outcome = await wifi.findAndConnect(ssid, password);
  if (outcome === 'notFound') return 1;
  const link = await wifiSsidLinkCheck(ssid);
  if (link === 0) return 0;
  if (outcome === 'notReached') return 1;
  if (outcome === 'refused') return link === 1 ? 2 : 3;
  // The phone has joined, but may have no address yet.
  await commonDelay(wait || JOIN_WAIT_MS);
  for (let reads = 1; !(await checkAndroidIp()); reads++) {
    await commonDelay(3000);
    if (reads === MAX_ADDRESS_READS) return 2;
  }
  return (await readCurrentSsid()) === ssid ? 0 : 3;
};

const SWITCH_OFF_SECONDS = 10;

/**
 * Waits until the phone has lost a Wi-Fi that its devices have just changed: they send out the old one a moment longer.
 * Returns false if the phone is still on it after ten seconds.
 */
export const waitForWifiEnd = async (ssid: string, stopFlag?: StopFlag): Promise<boolean> => {
  const hasLeft = async () => (await wifiSsidLinkCheck(ssid)) !== 0;
  return !!(await poll(hasLeft, Boolean, { every: 1000, tries: SWITCH_OFF_SECONDS, stopFlag }));
};

const NOT_FOUND = 1;
const WIFI_RESTART_MS = 10000;

/**
 * Joins the Wi-Fi that devices have just been given in place of `oldSsid`, which they keep for a moment. Returns the
 * result of `wifiFindAndConnect`, or undefined if the new Wi-Fi doesn't appear in time. If both have the same name, the
 * phone can only tell them apart by losing the old one: if it doesn't, returns undefined, too.
 */
export const joinChangedWifi = async (
  ssid: string,
  password: string,
  oldSsid: string,
  pace: { until: number; stopFlag?: StopFlag },
) => {
  if (ssid === oldSsid && !(await waitForWifiEnd(oldSsid, pace.stopFlag))) return undefined;
  // An iPhone can't search for the Wi-Fi: it would ask the user at once, and then tell him that it can't join. So wait
  // for it.
  if (phone.platformName === 'ios' && (await wifiSsidLinkCheck(ssid)) !== 0) {
    const otherSsid = await poll(readCurrentSsid, (currentSsid) => currentSsid !== oldSsid, { every: 1000, ...pace });
    if (otherSsid === undefined) return undefined;
    await commonDelay(WIFI_RESTART_MS);
  }
  const join = () => wifiFindAndConnect(ssid, password);
  return poll(join, (answer) => answer !== NOT_FOUND, { every: 3000, ...pace });
};

export type WifiCheckResult = {
  /** -1: the phone is on no Wi-Fi. */
  code: 0 | -1;
  success: boolean;
  msg: string;
  linkSSID: string;
};

type WifiName = { ssidName: string; guest?: unknown; isGuest?: unknown };

const NO_SIGNAL = -127;
const NO_BSSID = '00:00:00:00:00:00';

/**
 * Returns what the phone reports about the access point that it is connected to. What it doesn't report is undefined;
 * iPhones report only the BSSID.
 */
export const readJoinedPoint = async () => {
  const orUndefined = <T>(answer: Promise<T>) => answer.catch(() => undefined);
  const [level, bssid, channel, linkSpeed] = await Promise.all([
    orUndefined(wifi.getCurrentSignalStrength()),
    orUndefined(wifi.getBSSID()),
    orUndefined(wifi.getChannel()),
    orUndefined(wifi.getCurrentLinkSpeed()),
  ]);
  const signal = level && level > NO_SIGNAL ? level : undefined;
  // A phone without a signal may still report its last access point.
  const isHeard = signal !== undefined || level === undefined;
  return {
    /** dBm. */
    signal,
    bssid: isHeard && bssid !== NO_BSSID ? bssid : undefined,
    channel: channel || undefined,
    /** Mbps. */
    linkSpeed: linkSpeed || undefined,
  };
};

/** Returns the Wi-Fi that reaches a network's devices: a guest Wi-Fi may not. `ssid`: the network's main Wi-Fi. */
export const wifiToJoin = (ssidList?: WifiName[] | null, ssid = ''): string => {
  const wifis = ssidList ?? [];
  // The cloud calls the field `isGuest`, devices call it `guest`.
  const guestWifis = wifis.filter(({ guest, isGuest }) => `${isGuest ?? guest}` === 'true');
  const guestNames = guestWifis.map(({ ssidName }) => ssidName);
  const names = [ssid, ...wifis.map(({ ssidName }) => ssidName)].filter(Boolean);
  return names.find((name) => !guestNames.includes(name)) ?? names[0] ?? '';
};

/** Whether the phone is on one of a network's Wi-Fis; `msg` tells the user which to join. */
export const checkWifiConnect = async (ssidList?: WifiName[] | null, ssid?: string): Promise<WifiCheckResult> => {
  const linkSSID = await readCurrentSsid();
  const names = ssidList?.length ? ssidList.map(({ ssidName }) => ssidName) : [ssid];
  const code = linkSSID ? 0 : -1;
  if (linkSSID && names.includes(linkSSID)) return { code, success: true, msg: '', linkSSID };
  const msg = I18n.t('utils.wifiConnErrorSsid2', { needSsidName: wifiToJoin(ssidList, ssid) });
  return { code, success: false, msg, linkSSID };
};

/** Tells the user. Returns false. */
const refuseWith = (message: string) => {
  overlays.show({
    kind: 'alert',
    title: I18n.t('common.notice'),
    message,
    buttons: [{ text: I18n.t('common.confirm') }],
  });
  return false;
};

/**
 * The cloud may set another address in the system's settings, but none that Apple reserves for its own applications.
 */
const SETTINGS_ADDRESS = /^app-settings:/i;

/** Opens the Wi-Fi settings. If that isn't possible, tells the user and returns false. */
export const openIosWifiSettings = async (): Promise<boolean> => {
  try {
    const { wifiUrl = '' } = store.getState().app;
    const address = SETTINGS_ADDRESS.test(wifiUrl) ? wifiUrl : wifi.settingsAddress;
    if (!(await canOpenLink(address))) return refuseWith(I18n.t('utils.iosVersionLow'));
    await openLink(address);
    return true;
  } catch {
    return refuseWith(I18n.t('utils.manualOpenWifi'));
  }
};

/** Waits for the SSID: right after the settings close, the phone may still be joining. */
const readNewSsid = async () => (await poll(readCurrentSsid, Boolean, { every: 500, tries: 8 })) ?? '';

/** Lets the user choose a Wi-Fi in the system, and returns the SSID that the phone is on afterwards. */
export const switchWifiAndReadSsid = async (): Promise<string> => {
  if (phone.platformName === 'android') {
    await wifi.chooseWifi();
    return readNewSsid();
  }
  await openIosWifiSettings();
  do await commonDelay(500);
  while (phone.getAppState() !== 'active');
  return readNewSsid();
};

/** The state of the phone's location service: 0 is off, -1 unknown. */
export const locationMode = () => wifi.locationMode().catch(() => -1);

/** MHz. */
export const readWifiFrequency = () => wifi.getFrequency();

const isBetween = (frequency: number, low: number, high: number) => frequency > low && frequency < high;

/** The band that the phone is on: "2.4G", "5G" or an empty text. */
export const getAccessType = async () => {
  const frequency = await readWifiFrequency();
  if (isBetween(frequency, 2400, 2500)) return '2.4G';
  return isBetween(frequency, 4900, 5900) ? '5G' : '';
};

/** The band that the phone is on, with "5.2G" for the lower part of 5 GHz. */
export const getAccessType2 = async () => {
  const frequency = await readWifiFrequency();
  if (isBetween(frequency, 2400, 2500)) return '2.4G';
  if (isBetween(frequency, 5100, 5400)) return '5.2G';
  return isBetween(frequency, 5700, 5900) ? '5G' : '';
};
