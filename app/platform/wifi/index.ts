import * as Location from 'expo-location';
import { Linking, Platform } from 'react-native';
import WifiManager from 'react-native-wifi-reborn';
import { comeBack } from '../comeBack';
import { NetInfo } from '../netInfo';
import { channelOf } from './channel';
import type { Wifi } from './types';

export type * from './types';

/**
 * Undefined in builds without the native module. These find no Wi-Fi, leave joining to the user and can't read
 * anything.
 */
const manager = WifiManager as typeof WifiManager | undefined;

const readBy = async <T>(read: (wifiManager: typeof WifiManager) => Promise<T>): Promise<T> => {
  if (!manager) throw new Error('This build has no Wi-Fi module');
  return read(manager);
};

const readConnection = async () => {
  const state = await NetInfo.fetch('wifi');
  return state.type === 'wifi' ? state.details : null;
};

/** Returns the subnet's first address: in these networks the gateway, which the system doesn't report. */
const firstAddress = (ip: string, mask: string) => {
  const masks = mask.split('.').map(Number);
  const parts = ip.split('.').map((part, index) => Number(part) & (masks[index] ?? 255));
  return [...parts.slice(0, 3), (parts[3] ?? 0) + 1].join('.');
};

const lastScan = async () => (await manager?.loadWifiList()) ?? [];

/** Some phones never report the end of a scan. */
const SCAN_TIMEOUT_MS = 10000;

/**
 * Returns the last scan if there is no new one: Android allows only a few in two minutes, and then answers with a text.
 */
const newScan = async () => {
  const timeout = new Promise((resolve) => setTimeout(resolve, SCAN_TIMEOUT_MS));
  const result = await Promise.race<unknown>([manager?.reScanAndLoadWifiList(), timeout]);
  return Array.isArray(result) ? result : lastScan();
};

/** Newer phones ask the user before they join. */
const JOIN_TIMEOUT_SECONDS = 300;

/** The Wi-Fi that a newer Android phone has joined for this application alone. */
let ownSsid = '';

/**
 * Returns whether the phone is on a Wi-Fi that it joined for this application alone. Other applications use the
 * mobile network or a second Wi-Fi.
 */
export const isOnOwnWifi = async () => ownSsid !== '' && (await wifi.getSSID()) === ownSsid;

const join = async (wifiManager: typeof WifiManager, ssid: string, password: string) => {
  const joining = wifiManager.connectToProtectedWifiSSID({ ssid, password, timeout: JOIN_TIMEOUT_SECONDS });
  if (Platform.OS === 'ios') return joining;
  try {
    await joining;
    ownSsid = ssid;
  } finally {
    // The library ties the whole application to the Wi-Fi, which may have no Internet, also if it then fails to join.
    await wifi.forceWifiUsage(false);
  }
};

export const wifi: Wifi = {
  isWiFiEnabled: () => readBy((wifiManager) => wifiManager.isEnabled()),
  setEnabled: async (isOn) => manager?.setEnabled(isOn),
  forceWifiUsage: async (isOn) => manager?.forceWifiUsageWithOptions(isOn, { noInternet: true }),
  loadWifiList: async () => JSON.stringify(await lastScan()),
  reScanAndLoadWifiList: async () => JSON.stringify(await newScan()),
  findAndConnect: async (ssid, password) => {
    if (!manager) return 'refused';
    if (Platform.OS === 'android') {
      const isInReach = (list: { SSID: string }[]) => list.some(({ SSID }) => SSID === ssid);
      if (!isInReach(await lastScan()) && !isInReach(await newScan())) return 'notFound';
      // No Wi-Fi has a password with other characters, and Android ends an application that uses one.
      if (!/^[ -~]*$/.test(password)) return 'refused';
    }
    try {
      await join(manager, ssid, password);
      return 'joined';
    } catch (error) {
      console.log('Wi-Fi not joined', error);
      const { code } = error as { code?: string };
      return Platform.OS === 'ios' && code === 'unableToConnect' ? 'notReached' : 'refused';
    }
  },

  getSSID: async () => {
    const details = await readConnection();
    // On iPhones, `NetInfo` ignores the names "WLAN" and "Wi-Fi".
    const isNameless = Platform.OS === 'ios' && !details?.ssid && !!details?.bssid;
    const ssid = isNameless ? await manager?.getCurrentWifiSSID().catch(() => '') : details?.ssid;
    return ssid || '<unknown ssid>';
  },
  getBSSID: async () => (await readConnection())?.bssid?.toUpperCase() ?? '00:00:00:00:00:00',
  getIP: async () => (await readConnection())?.ipAddress ?? '0.0.0.0',
  getGateWay: async () => {
    const details = await readConnection();
    return details?.ipAddress && details.subnet ? firstAddress(details.ipAddress, details.subnet) : '0.0.0.0';
  },
  getCurrentSignalStrength: () => readBy((wifiManager) => wifiManager.getCurrentSignalStrength()),
  // Without Wi-Fi, `frequency` and `linkSpeed` are -1.
  getFrequency: async () => Math.max(0, (await readConnection())?.frequency ?? 0),
  getChannel: async () => channelOf((await readConnection())?.frequency ?? 0),
  getCurrentLinkSpeed: async () => Math.max(0, (await readConnection())?.linkSpeed ?? 0),
  locationMode: async () => ((await Location.getProviderStatusAsync()).locationServicesEnabled ? 3 : 0),

  chooseWifi: async () => {
    const userReturns = comeBack();
    await Linking.sendIntent('android.settings.WIFI_SETTINGS');
    await userReturns;
  },
  // The settings of this application: Apple's store refuses applications that open the Wi-Fi settings.
  settingsAddress: Platform.OS === 'ios' ? 'app-settings:' : '',
};
