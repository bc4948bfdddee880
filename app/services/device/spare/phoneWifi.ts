import { overlays } from '#/core/overlays';
import { I18n } from '#/core/text/I18n';
import * as phone from '#/platform/phone';
import { addConnectionListener, type Connection, getConnection } from '#/platform/reachability';
import { wifi } from '#/platform/wifi';
import { checkAndroidIp, readCurrentSsid, switchWifiAndReadSsid } from '../phoneWifi';

// Nobody uses these today.

/** The SSID as the phone reports it. It may be empty or contain "unknown ssid". */
export const getSSID = () => wifi.getSSID();

/** "permitting" while the system asks the user, "reject" after a refusal. */
export const getLocationPermission = () => phone.getLocationPermission();

export const checkAndroidSsidConnect = async () => {
  const ssid = await readCurrentSsid();
  return { isConnect: !!ssid, connectSsid: ssid || null };
};

export const checkIosSsidConnect = checkAndroidSsidConnect;

export const checkIosIp = checkAndroidIp;

export const wifiSsidLinkCheckIos = async (ssid: string) => !!ssid && (await readCurrentSsid()) === ssid;

/** The SSID that the phone is on with an address, or an empty text. */
export const getCurrentConfigWifi = async () => {
  if (phone.platformName === 'android' && !(await checkAndroidIp())) return '';
  return readCurrentSsid();
};

export const switchAndGetSSID = async () => !!(await switchWifiAndReadSsid());

const warnWithoutNetwork = ({ type }: Connection) => {
  if (type === 'wifi' || type === 'cellular') return;
  overlays.show({
    kind: 'alert',
    title: I18n.t('common.notice'),
    message: I18n.t('authority.net'),
    buttons: [
      { text: I18n.t('common.cancel'), style: 'cancel' },
      { text: I18n.t('common.config'), onPress: () => phone.openIOSSettingsPage() },
    ],
  });
};

let connectionListener: { remove(): void } | undefined;

/** iOS: tells the user now and at every change when the phone has neither Wi-Fi nor cellular access. */
export const netInfoAddListener = async () => {
  if (phone.platformName === 'android') return;
  connectionListener?.remove();
  const newListener = addConnectionListener(warnWithoutNetwork);
  connectionListener = newListener;
  const connection = await getConnection();
  const isStillListening = connectionListener === newListener;
  if (isStillListening) warnWithoutNetwork(connection);
};

export const netInfoRemoveListener = () => {
  connectionListener?.remove();
  connectionListener = undefined;
};

export const netInfoIsConnected = async () => (await getConnection()).isConnected;

export const waitConnectCurrentWifi = async (ssid: string) => (await switchWifiAndReadSsid()) === ssid;
