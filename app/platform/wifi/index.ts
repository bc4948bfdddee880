import * as Location from 'expo-location';
import { AppState, Linking, Platform } from 'react-native';
import WifiManager from 'react-native-wifi-reborn';
import { NetInfo } from '../netInfo';
import { channelOf } from './channel';
import type { Wifi } from './types';

export type * from './types';

/** Builds without the native module find no Wi-Fi, take every join for done and cannot read anything. */
const manager = WifiManager as typeof WifiManager | undefined;

const read = async <T>(ask: (given: typeof WifiManager) => Promise<T>): Promise<T> => {
  if (!manager) throw new Error('This build has no Wi-Fi module');
  return ask(manager);
};

const connection = async () => {
  const state = await NetInfo.fetch('wifi');
  return state.type === 'wifi' ? state.details : null;
};

/** The system tells no gateway; the devices of these networks take the first address of theirs. */
const firstAddress = (ip: string, mask: string) => {
  const masks = mask.split('.').map(Number);
  const parts = ip.split('.').map((part, i) => Number(part) & (masks[i] ?? 255));
  return [...parts.slice(0, 3), (parts[3] ?? 0) + 1].join('.');
};

const lastScan = async () => (await manager?.loadWifiList()) ?? [];

/** Android scans a few times in two minutes only, and then answers with a text: the last scan must do. */
const newScan = async () => {
  const found: unknown = await manager?.reScanAndLoadWifiList();
  return Array.isArray(found) ? found : lastScan();
};

/** Settles when the application has been left and is in front again. */
const comeBack = () =>
  new Promise<void>((resolve) => {
    let left = false;
    const listener = AppState.addEventListener('change', (state) => {
      if (state !== 'active') left = true;
      else if (left) {
        listener.remove();
        resolve();
      }
    });
  });

export const wifi: Wifi = {
  isWiFiEnabled: () => read((given) => given.isEnabled()),
  setEnabled: async (on) => manager?.setEnabled(on),
  forceWifiUsage: async (on) => manager?.forceWifiUsageWithOptions(on, { noInternet: true }),
  loadWifiList: async () => JSON.stringify(await lastScan()),
  reScanAndLoadWifiList: async () => JSON.stringify(await newScan()),
  findAndConnect: async (ssid, password) => {
    if (!manager) return true;
    const join = () => manager.connectToProtectedSSID(ssid, password, false, false);
    if (Platform.OS === 'ios') {
      return join().then(
        () => true,
        () => false,
      );
    }
    const isThere = (list: { SSID: string }[]) => list.some(({ SSID }) => SSID === ssid);
    if (!isThere(await lastScan()) && !isThere(await newScan())) return false;
    // No Wi-Fi has a password of other signs, and Android ends the application that asks for one.
    if (/^[ -~]*$/.test(password)) join().catch((error) => console.log('joining failed', error));
    return true;
  },

  getSSID: async () => (await connection())?.ssid || '<unknown ssid>',
  getBSSID: async () => (await connection())?.bssid?.toUpperCase() ?? '00:00:00:00:00:00',
  getIP: async () => (await connection())?.ipAddress ?? '0.0.0.0',
  getGateWay: async () => {
    const details = await connection();
    return details?.ipAddress && details.subnet ? firstAddress(details.ipAddress, details.subnet) : '0.0.0.0';
  },
  getCurrentSignalStrength: () => read((given) => given.getCurrentSignalStrength()),
  // Off the Wi-Fi these two are -1.
  getFrequency: async () => Math.max(0, (await connection())?.frequency ?? 0),
  getChannel: async () => channelOf((await connection())?.frequency ?? 0),
  getCurrentLinkSpeed: async () => Math.max(0, (await connection())?.linkSpeed ?? 0),
  locationMode: async () => ((await Location.hasServicesEnabledAsync()) ? 3 : 0),

  chooseWifi: async () => {
    const back = comeBack();
    await Linking.sendIntent('android.settings.WIFI_SETTINGS');
    await back;
  },
  settingsAddress: Platform.OS === 'ios' ? 'App-Prefs:root=WIFI' : '',
};
