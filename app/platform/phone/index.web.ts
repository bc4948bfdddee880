import { AppState } from 'react-native';
import app from '../../../app.json';
import { onHappening, phoneId, room } from '../simulatedPhone';
import { answer } from './permissions';
import type { PermissionType, Phone } from './types';

export { speakWith } from '../texts';
export type * from './types';

const isGranted = async (type: PermissionType) => {
  const { refused } = await room<{ refused: string[] }>('permissions').catch(() => ({ refused: [] as string[] }));
  return !refused.includes(type);
};

const backListeners: (() => boolean)[] = [];
let isCatching = false;

/** Two quick presses may go back through two entries before the page can add another. */
const CATCHING_ENTRIES = 2;

/** Completes the history's additional entries. Each has its number as its state. */
const addEntries = (entryNumber: number) => {
  for (let next = entryNumber + 1; next <= CATCHING_ENTRIES; next++) history.pushState(next, '');
};

/** Makes the browser's back button that of the phone: additional entries in the history catch it. */
const catchBack = () => {
  if (isCatching || typeof history === 'undefined') return;
  isCatching = true;
  addEntries(0);
  window.addEventListener('popstate', ({ state }) => {
    addEntries(Number(state) || 0);
    const isHandled = [...backListeners].reverse().some((listener) => listener());
    if (!isHandled) history.go(-CATCHING_ENTRIES - 1);
  });
};

const phone: Phone = {
  platformName: 'android',
  getAppVersion: () => app.expo.version,
  getAppName: () => app.expo.name,
  getSystemVersion: () => '14',
  getDeviceModel: () => 'Simulated phone',
  isIphoneXLater: () => false,
  getUniqueId: async () => phoneId(),
  getWifiMac: async () => (await room<{ mac: string }>('wifi').catch(() => ({ mac: '' }))).mac,
  getPhoneLocale: () => {
    const languageInAddress = typeof location === 'undefined' ? null : new URLSearchParams(location.search).get('lang');
    return languageInAddress ?? globalThis.navigator?.language ?? 'en-US';
  },
  getPhoneTimeZone: () => Intl.DateTimeFormat().resolvedOptions().timeZone,

  getAppState: () => (AppState.currentState === 'background' ? 'background' : 'active'),
  addAppStateListener: (listener) =>
    AppState.addEventListener('change', (state) => listener(state === 'background' ? 'background' : 'active')),
  addBackListener: (listener) => {
    catchBack();
    backListeners.push(listener);
    return { remove: () => void backListeners.splice(backListeners.indexOf(listener) >>> 0, 1) };
  },
  addShakeListener: (listener) => onHappening('shake', listener),
  exitApp: () => window.location.replace('about:blank'),
  restartApp: async () => window.location.reload(),
  vibrate: () => void globalThis.navigator?.vibrate?.(200),

  requestPermission: async ({ type }) => answer(type, await isGranted(type)),
  openIOSSettingsPage: async () => {},
  getNetWorkPermission: async () => 'granted',
  getLocationPermission: async () => ((await isGranted('location')) ? 'granted' : 'reject'),
};

export const {
  platformName,
  getAppVersion,
  getAppName,
  getSystemVersion,
  getDeviceModel,
  isIphoneXLater,
  getUniqueId,
  getWifiMac,
  getPhoneLocale,
  getPhoneTimeZone,
  getAppState,
  addAppStateListener,
  addBackListener,
  addShakeListener,
  exitApp,
  restartApp,
  vibrate,
  requestPermission,
  openIOSSettingsPage,
  getNetWorkPermission,
  getLocationPermission,
} = phone;
