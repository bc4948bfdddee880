import { reloadAppAsync } from 'expo';
import * as Application from 'expo-application';
import { Camera } from 'expo-camera';
import * as Device from 'expo-device';
import { getCalendars, getLocales } from 'expo-localization';
import * as Location from 'expo-location';
import * as MediaLibrary from 'expo-media-library';
import { Accelerometer } from 'expo-sensors';
import { Alert, Appearance, AppState, BackHandler, Dimensions, Linking, Platform, Vibration } from 'react-native';
import { comeBack } from '../comeBack';
import { nativeModule, tellNative } from '../nativeModule';
import { text } from '../texts';
import { answer, explanation } from './permissions';
import type { PermissionRequest, PermissionType, Phone, AppState as State } from './types';

export { speakWith } from '../texts';
export type * from './types';

type ToolModule = { exitApp(): void; getWifiMac?(): Promise<string>; getNetWorkPermission?(): Promise<string> };
const TOOL_MODULE = 'OvraAppToolModule';

/** A phone at rest measures 1 g, a phone that is shaken on purpose at least this much. */
const SHAKE_G = 2.6;
const SHAKE_PAUSE_MS = 1000;

const isAndroid = Platform.OS === 'android';

// The screens have no dark mode. In that of the phone, Android would write white text on their white fields.
Appearance.setColorScheme('light');

const stateOf = (state: string): State => (state === 'background' || state === 'inactive' ? state : 'active');

/** An iPhone's application is "inactive" while the system asks the user something: he has not left it. */
const addLeavingListener: Phone['addAppStateListener'] = (listener) => {
  let isLeft = AppState.currentState === 'background';
  return AppState.addEventListener('change', (state) => {
    if (state === 'inactive' || (state !== 'background' && !isLeft)) return;
    isLeft = state === 'background';
    listener(stateOf(state));
  });
};

/** iPhones and newer Android phones need no permission for picking pictures, the latter also none for adding them. */
const needsNoPermission = (type: PermissionType) => {
  const version = Number(Platform.Version);
  if (type === 'pictures') return !isAndroid || version >= 33;
  return type === 'savePictures' && isAndroid && version >= 30;
};

type Permission = { granted: boolean; canAskAgain: boolean };

/** Counts an approximate location as refused, because it doesn't come with the name of the Wi-Fi. */
const onlyPrecise = (response: Location.LocationPermissionResponse) => ({
  ...response,
  granted: response.granted && response.android?.accuracy !== 'coarse' && response.ios?.accuracy !== 'reduced',
});

const permissions: Record<PermissionType, { get: () => Promise<Permission>; request: () => Promise<Permission> }> = {
  camera: { get: Camera.getCameraPermissionsAsync, request: Camera.requestCameraPermissionsAsync },
  location: {
    get: async () => onlyPrecise(await Location.getForegroundPermissionsAsync()),
    request: async () => onlyPrecise(await Location.requestForegroundPermissionsAsync()),
  },
  audio: { get: Camera.getMicrophonePermissionsAsync, request: Camera.requestMicrophonePermissionsAsync },
  pictures: {
    get: () => MediaLibrary.getPermissionsAsync(),
    request: () => MediaLibrary.requestPermissionsAsync(),
  },
  savePictures: {
    get: () => MediaLibrary.getPermissionsAsync(true),
    request: () => MediaLibrary.requestPermissionsAsync(true),
  },
};

const explain = (request: PermissionRequest) =>
  new Promise<void>((resolve) => {
    const buttons = [{ text: text('common.confirm'), onPress: () => resolve() }];
    Alert.alert(text('common.notice'), explanation(request), buttons, { cancelable: false });
  });

const askFor = async (request: PermissionRequest): Promise<boolean> => {
  if (needsNoPermission(request.type)) return true;
  const permission = permissions[request.type];
  const { granted, canAskAgain } = await permission.get();
  if (granted) return true;
  // Ask in any case: for a permission that was given only once or has lapsed, Android denies `canAskAgain`, but still
  // asks.
  if (canAskAgain) await explain(request);
  return (await permission.request()).granted;
};

/**
 * An iPhone that is locked while it asks never answers the library, so this reads the permission after the user's
 * return.
 */
const afterReturn = async () => {
  await comeBack();
  await new Promise((resolve) => setTimeout(resolve, 1000));
  return Location.getForegroundPermissionsAsync();
};

/** An iPhone's question for the location, while it is open. */
let locationQuestion: Promise<Location.LocationPermissionResponse> | undefined;

const phone: Phone = {
  platformName: isAndroid ? 'android' : 'ios',
  getAppVersion: () => Application.nativeApplicationVersion ?? '',
  getAppName: () => Application.applicationName ?? '',
  getSystemVersion: () => Device.osVersion ?? '',
  getDeviceModel: () => Device.modelName ?? '',
  isIphoneXLater: () => {
    const { width, height } = Dimensions.get('window');
    return Platform.OS === 'ios' && !Platform.isPad && Math.max(width, height) >= 812;
  },
  getUniqueId: async () =>
    isAndroid ? Application.getAndroidId() : ((await Application.getIosIdForVendorAsync()) ?? ''),
  getWifiMac: async () => {
    try {
      return (await nativeModule<ToolModule>(TOOL_MODULE).getWifiMac?.()) ?? '';
    } catch {
      return '';
    }
  },
  getPhoneLocale: () => getLocales()[0].languageTag,
  getPhoneTimeZone: () => getCalendars()[0].timeZone ?? 'UTC',

  getAppState: () => stateOf(AppState.currentState),
  addAppStateListener: addLeavingListener,
  addBackListener: (listener) => BackHandler.addEventListener('hardwareBackPress', listener),
  addShakeListener: (listener) => {
    let lastShakeAt = Number.NEGATIVE_INFINITY;
    const sensor = Accelerometer.addListener(({ x, y, z }) => {
      if (Math.hypot(x, y, z) < SHAKE_G || performance.now() - lastShakeAt < SHAKE_PAUSE_MS) return;
      lastShakeAt = performance.now();
      listener();
    });
    Accelerometer.setUpdateInterval(100);
    return sensor;
  },
  exitApp: () => {
    if (isAndroid) BackHandler.exitApp();
    else tellNative<ToolModule>(TOOL_MODULE, (module) => module.exitApp());
  },
  restartApp: () => reloadAppAsync(),
  vibrate: () => Vibration.vibrate(),

  requestPermission: async (request) => {
    const granted = await askFor(request).catch((error) => {
      console.log('permission', request.type, error);
      return false;
    });
    return answer(request.type, granted);
  },
  openIOSSettingsPage: () => Linking.openSettings().catch((error) => console.log('settings not opened', error)),
  getNetWorkPermission: async () => {
    try {
      return (await nativeModule<ToolModule>(TOOL_MODULE).getNetWorkPermission?.()) ?? 'unknown';
    } catch {
      return 'unknown';
    }
  },
  getLocationPermission: async () => {
    try {
      const { status, granted } = onlyPrecise(await Location.getForegroundPermissionsAsync());
      if (status !== Location.PermissionStatus.UNDETERMINED) return granted ? 'granted' : 'reject';
      if (locationQuestion) return 'permitting';
      locationQuestion = Promise.race([Location.requestForegroundPermissionsAsync(), afterReturn()]).finally(() => {
        locationQuestion = undefined;
      });
      const answer = onlyPrecise(await locationQuestion);
      if (answer.status === Location.PermissionStatus.UNDETERMINED) return 'permitting';
      return answer.granted ? 'granted' : 'reject';
    } catch {
      return 'reject';
    }
  },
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
