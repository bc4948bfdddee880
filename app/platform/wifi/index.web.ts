import { room } from '../simulatedPhone';
import { systemSheet } from '../systemSheet';
import { channelOf } from './channel';
import type { Wifi, WifiEntry } from './types';

export type * from './types';

type WifiState = {
  enabled: boolean;
  /** This and the next three are empty if the phone is on no Wi-Fi. */
  ssid: string;
  bssid: string;
  ip: string;
  gateway: string;
  level: number;
  frequency: number;
  linkSpeed: number;
  locationMode: number;
  mayReadSsid: boolean;
};

type JoinResult = 'joined' | 'wrongPassword' | 'notFound' | 'wifiOff';

const readState = () => room<WifiState>('wifi');
const scan = async () => JSON.stringify(await room<WifiEntry[]>('wifi/scan'));
const join = (ssid: string, password?: string) => room<{ result: JoinResult }>('wifi/join', { ssid, password });

/** Returns the Wi-Fis around the phone for the system's choice, each name once. */
const wifiChoices = async () => {
  const { ssid: joinedSsid } = await readState();
  const wifis = new Map<string, WifiEntry>();
  for (const entry of await room<WifiEntry[]>('wifi/scan')) if (!wifis.has(entry.SSID)) wifis.set(entry.SSID, entry);
  return [...wifis.values()].map(({ SSID, level }) => ({
    value: SSID,
    label: SSID,
    detail: SSID === joinedSsid ? 'Connected' : `${level} dBm`,
  }));
};

/**
 * Joins a Wi-Fi, and asks the user for its password if the phone doesn't know it. Returns undefined if he gives none.
 */
const joinOrAskPassword = async (ssid: string): Promise<JoinResult | undefined> => {
  const { result } = await join(ssid);
  if (result !== 'wrongPassword') return result;
  const answer = await systemSheet({
    title: ssid,
    input: { label: 'Password', type: 'password' },
    choices: [{ value: 'join', label: 'Connect' }],
  });
  return answer ? (await join(ssid, answer.text)).result : undefined;
};

/** Shows the system's choice of Wi-Fi until a Wi-Fi is joined or the user goes back. */
const chooseWifi = async () => {
  let message = '';
  for (;;) {
    const choice = await systemSheet({ title: 'Wi-Fi', message, choices: await wifiChoices() });
    if (!choice) return;
    const result = await joinOrAskPassword(choice.value);
    if (result === 'joined') return;
    if (result) message = result === 'wrongPassword' ? 'Wrong password' : 'Could not connect';
  }
};

/** Every application of the simulated phone uses its Wi-Fi. */
export const isOnOwnWifi = async () => false;

export const wifi: Wifi = {
  isWiFiEnabled: async () => (await readState()).enabled,
  setEnabled: async (isOn) => {
    await room('wifi/enable', { on: isOn });
  },
  forceWifiUsage: async () => {},
  loadWifiList: scan,
  reScanAndLoadWifiList: scan,
  findAndConnect: async (ssid, password) => {
    const { result } = await room<{ result: JoinResult | 'refused' }>('wifi/ask', { ssid, password });
    return result === 'joined' || result === 'notFound' ? result : 'refused';
  },

  getSSID: async () => {
    const { ssid, mayReadSsid } = await readState();
    return ssid && mayReadSsid ? ssid : '<unknown ssid>';
  },
  getBSSID: async () => (await readState()).bssid || '00:00:00:00:00:00',
  getIP: async () => (await readState()).ip || '0.0.0.0',
  getGateWay: async () => (await readState()).gateway || '0.0.0.0',
  getCurrentSignalStrength: async () => (await readState()).level,
  getFrequency: async () => (await readState()).frequency,
  getChannel: async () => channelOf((await readState()).frequency),
  getCurrentLinkSpeed: async () => (await readState()).linkSpeed,
  locationMode: async () => (await readState()).locationMode,

  chooseWifi,
  settingsAddress: '',
};
