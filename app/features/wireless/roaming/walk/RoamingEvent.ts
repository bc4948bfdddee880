import type { WifiEntry } from '#/platform/wifi';

/** A BSSID that the phone has heard, with the access point that sends it. */
export type BssidMapEntry = {
  sn?: string;
  name?: string;
  productClass?: string;
  mac?: string;
  bssid?: string;
  ssid?: string;
  rssi?: number;
  /** Channel width. */
  cw?: number;
  channel?: number;
  type?: string;
  frequency?: number;
};

/** An access point, with the field names that devices use, and the radio that the phone has heard. */
export type RoamApRecord = Omit<BssidMapEntry, 'sn' | 'name' | 'productClass' | 'mac'> & {
  model?: string;
  serial_num?: string;
  product_class?: string;
  sys_mac?: string;
  aliasName?: string;
};

/** What is known of the access point that the phone is joined to. Unknown texts are empty. */
export type RoamRadioInfo = Record<
  `${'txpower' | 'channel' | 'coverage' | 'devRespRssi'}${'24' | '5'}Value`,
  string
> & { directAP: RoamApRecord | '' };

export type RoamingTip = { value: string; isChecked: boolean };

/** The phone changed from one access point to the next. */
export type RoamingEvent = {
  /** Types other than "roaming" only carry a scan. */
  type: string;
  measureId?: string;
  /** When the previous access point was last seen, in ms. */
  prevMoment?: number;
  /** When the next access point was first seen, in ms. */
  nextMoment?: number;
  prevBssid?: string;
  nextBssid?: string;
  prevChannel?: number;
  nextChannel?: number;
  prevFrequency?: number;
  nextFrequency?: number;
  preDirectAP?: RoamApRecord;
  directAP: RoamApRecord;
  preDevPwr?: string;
  preDevCoverage?: string;
  preDevRespRssi?: string;
  nextDevPwr?: string;
  nextDevCoverage?: string;
  nextDevRespRssi?: string;
  roamingDataItem: { rssi_xData: string[]; rssi_yData: number[] };
  /** 0: a lost ping. */
  roamingPingItem: { ping_xData: string[]; ping_yData: number[] };
  /** The index of the change in the signal samples. */
  rssi_xDataIndex: number;
  timeStampCurrent: string;
  /** Lost pings. */
  packetLoss: number;
  roamingTips?: RoamingTip[];
  scanRoamingData?: WifiEntry[];
  scanDevList?: BssidMapEntry[];
};
