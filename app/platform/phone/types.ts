import type { Subscription } from '../subscription';

export type PlatformName = 'android' | 'ios';

/** Permissions that the user can give. `pictures`: reading the phone's pictures, `savePictures`: adding to them. */
export type PermissionType = 'camera' | 'location' | 'pictures' | 'savePictures' | 'audio';

export type PermissionRequest = {
  type: PermissionType;
  /** The purpose, with which the explanation begins. */
  tipTextPre: string;
};

/** `msg`: the refusal, to be shown as it is; empty when granted. */
export type PermissionResult = { success: boolean; msg: string };

export type AppState = 'active' | 'background' | 'inactive';

export type Phone = {
  platformName: PlatformName;
  getAppVersion(): string;
  getAppName(): string;
  getSystemVersion(): string;
  /** The marketing name, such as "iPhone X". */
  getDeviceModel(): string;
  /** Returns whether this is an iPhone without a home button. */
  isIphoneXLater(): boolean;
  /** The same on every start, another on every phone. */
  getUniqueId(): Promise<string>;
  /** The phone's own Wi-Fi MAC address in colon form, empty if the system hides it. */
  getWifiMac(): Promise<string>;
  /** The phone's language tag, such as "en-US" or "zh-Hans-CN". */
  getPhoneLocale(): string;
  /** The phone's time zone by its IANA name. */
  getPhoneTimeZone(): string;

  getAppState(): AppState;
  /** Calls the listener when the user has left the application, and when he is back. */
  addAppStateListener(listener: (state: AppState) => void): Subscription;
  /** The listener returns true if it has handled the back button. The last one added is asked first. */
  addBackListener(listener: () => boolean): Subscription;
  addShakeListener(listener: () => void): Subscription;
  exitApp(): void;
  /** Ends the application and starts it again. */
  restartApp(): Promise<void>;
  vibrate(): void;

  /** Asks for one permission after explaining it. Never rejects. */
  requestPermission(request: PermissionRequest): Promise<PermissionResult>;
  /** The application's page in the system settings. */
  openIOSSettingsPage(): Promise<void>;
  /** "reject" when the system refuses the application network access, else another text. */
  getNetWorkPermission(): Promise<string>;
  /** "permitting" while the question for the location is open, "reject" when it was refused, else another text. */
  getLocationPermission(): Promise<string>;
};
