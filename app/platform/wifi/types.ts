export type WifiEntry = {
  SSID: string;
  BSSID: string;
  /** Signal strength in dBm. */
  level: number;
  /** MHz. */
  frequency: number;
  /** Security, such as "[WPA2-PSK-CCMP][ESS]"; an open network names none of WPA, WEP and SAE. */
  capabilities: string;
};

/** The phone's Wi-Fi. Functions reject if the phone can't do what they ask. */
export type Wifi = {
  isWiFiEnabled(): Promise<boolean>;
  setEnabled(isOn: boolean): Promise<void>;
  /** Sends the application's traffic over Wi-Fi even when that has no Internet. */
  forceWifiUsage(isOn: boolean): Promise<void>;
  /** The last scan, a JSON text of `WifiEntry[]`. */
  loadWifiList(): Promise<string>;
  /** The same after a new scan. */
  reScanAndLoadWifiList(): Promise<string>;
  /**
   * Joins a Wi-Fi. Newer phones ask the user first, and wait for his answer. "refused": by the user or by the Wi-Fi.
   * "notReached": the user agreed, but the iPhone could not join. The Wi-Fi may be away or restarting, or the password
   * wrong, so try again, but not forever.
   */
  findAndConnect(ssid: string, password: string): Promise<'joined' | 'notFound' | 'notReached' | 'refused'>;

  /** "<unknown ssid>" if the phone is on no Wi-Fi or may not read its name. */
  getSSID(): Promise<string>;
  /** "00:00:00:00:00:00" if the phone is on no Wi-Fi. */
  getBSSID(): Promise<string>;
  /** "0.0.0.0" when the phone has no address. */
  getIP(): Promise<string>;
  getGateWay(): Promise<string>;
  /** dBm, -127 if there is no signal. */
  getCurrentSignalStrength(): Promise<number>;
  /** MHz, 0 if the phone is on no Wi-Fi. */
  getFrequency(): Promise<number>;
  getChannel(): Promise<number>;
  /** Mbps. */
  getCurrentLinkSpeed(): Promise<number>;
  /** The state of the location service; 0: off. */
  locationMode(): Promise<number>;

  /** Opens the system's choice of Wi-Fi and resolves when the user has come back. Not on iOS. */
  chooseWifi(): Promise<void>;
  /** iOS: the address from which the user finds the Wi-Fi settings; elsewhere empty. */
  settingsAddress: string;
};
