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

/** The phone's Wi-Fi. Whatever the phone cannot do rejects. */
export type Wifi = {
  isWiFiEnabled(): Promise<boolean>;
  setEnabled(on: boolean): Promise<void>;
  /** Sends the application's traffic over Wi-Fi even when that has no Internet. */
  forceWifiUsage(on: boolean): Promise<void>;
  /** The last scan, a JSON text of `WifiEntry[]`. */
  loadWifiList(): Promise<string>;
  /** The same after a new scan. */
  reScanAndLoadWifiList(): Promise<string>;
  /**
   * Newer phones ask the user first: this takes as long as he does, and "refused" may be his answer or the Wi-Fi's.
   * "notReached": an iPhone agreed and got nowhere. It doesn't tell a Wi-Fi that is away, or just restarts, from a wrong
   * password, so that another try may do, but not for ever.
   */
  findAndConnect(ssid: string, password: string): Promise<'joined' | 'notFound' | 'notReached' | 'refused'>;

  /** "<unknown ssid>" when the phone is on none or may not tell. */
  getSSID(): Promise<string>;
  /** "00:00:00:00:00:00" when the phone is on none. */
  getBSSID(): Promise<string>;
  /** "0.0.0.0" when the phone has no address. */
  getIP(): Promise<string>;
  getGateWay(): Promise<string>;
  /** dBm, -127 when there is none. */
  getCurrentSignalStrength(): Promise<number>;
  /** MHz, 0 when the phone is on none. */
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
