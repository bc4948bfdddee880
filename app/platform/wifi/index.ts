import NetInfo from '@react-native-community/netinfo';
import * as Location from 'expo-location';
import { AppState, NativeModules, Platform } from 'react-native';
import WifiManager from 'react-native-wifi-reborn';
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
  forceWifiUsage: async (on) => manager?.forceWifiUsage(on),
  loadWifiList: async () => JSON.stringify((await manager?.loadWifiList()) ?? []),
  reScanAndLoadWifiList: async () => JSON.stringify((await manager?.reScanAndLoadWifiList()) ?? []),
  findAndConnect: async (ssid, password) => {
    if (!manager) return true;
    const joining = manager.connectToProtectedSSID(ssid, password, false, false);
    if (Platform.OS === 'ios') {
      return joining.then(
        () => true,
        () => false,
      );
    }
    joining.catch((error) => console.log('joining failed', error));
    const isThere = (list: { SSID: string }[]) => list.some(({ SSID }) => SSID === ssid);
    return isThere(await manager.loadWifiList()) || isThere(await manager.reScanAndLoadWifiList());
  },

  getSSID: () => read((given) => given.getCurrentWifiSSID().catch(() => '<unknown ssid>')),
  getBSSID: async () => (await connection())?.bssid?.toUpperCase() ?? '00:00:00:00:00:00',
  getIP: async () => (await connection())?.ipAddress ?? '0.0.0.0',
  getGateWay: async () => {
    const details = await connection();
    return details?.ipAddress && details.subnet ? firstAddress(details.ipAddress, details.subnet) : '0.0.0.0';
  },
  getCurrentSignalStrength: () => read((given) => given.getCurrentSignalStrength()),
  getFrequency: async () => (await connection())?.frequency ?? 0,
  getChannel: async () => channelOf((await connection())?.frequency ?? 0),
  getCurrentLinkSpeed: async () => (await connection())?.linkSpeed ?? 0,
  locationMode: async () => ((await Location.hasServicesEnabledAsync()) ? 3 : 0),

  chooseWifi: async () => {
    const opener = NativeModules.WifiManager as { openWifiSettings?: () => void } | undefined;
    if (!opener?.openWifiSettings) throw new Error('This build cannot open the choice of Wi-Fi');
    const back = comeBack();
    opener.openWifiSettings();
    await back;
  },
  settingsAddress: Platform.OS === 'ios' ? 'App-Prefs:root=WIFI' : '',
};
