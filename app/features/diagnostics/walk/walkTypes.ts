import type { UpgradeCheckResult } from '#/features/upgrade';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { TopoInfo } from '#/model/topology/topoInfo';
import type { ApEntry } from '#/services/device/deviceLists';

/**
 * A change of access point. Times are milliseconds since the epoch, signals dBm. Values that the phone doesn't tell are
 * absent.
 */
export type NetCheckRoamEvent = {
  type: 'roaming';
  /** When the phone was last seen on the previous one. */
  prevMoment: number;
  prevBssid: string;
  prevRssi?: number;
  prevChannel?: number;
  nextMoment: number;
  nextBssid: string;
  nextRssi?: number;
  nextChannel?: number;
  /** How many samples the change took. */
  packetLoss: number;
};

/**
 * A speed test where the installer stopped. Rates are Mbps with two decimals. Values that the phone doesn't tell are
 * absent.
 */
export type NetCheckSpotResult = {
  type: 'speedTest';
  endTime: number;
  /** The spot's name. */
  remark: string;
  downloadSpeed: string;
  uploadSpeed: string;
  negotiateRate?: string;
  /** The highest speed that the link allows. */
  throughput?: string;
  rssi?: number;
  /** Undefined if it could not be measured. */
  isInterfereOk?: boolean;
  /** The Wi-Fis that were heard, as JSON. */
  scanResult: string;
  /** The access point that the phone was on. */
  connectApInfo: Partial<ApEntry> & { accessType?: string };
};

/** A time in which the phone was not on the network's Wi-Fi. */
export type NetCheckOutage = { from: number; to: number };

export type CheckMark<T = 'checkStart' | 'checkEnd'> = { type: T; time: number };

export type NetDeviceStatus = {
  upgradeInfo: UpgradeCheckResult;
  aplist: ApEntry[];
  verifiedUserName: string;
};

/** The results of a walk through the building. */
export type NetCheckTest = {
  netDeviceStatus: NetDeviceStatus;
  checkStart: CheckMark<'checkStart'>;
  checkEnd: CheckMark<'checkEnd'>;
  historyRoaming: NetCheckRoamEvent[];
  speedTestResult: NetCheckSpotResult[];
  /** Each signal of the walk, oldest first. */
  rssiAllyData: number[];
  outages?: NetCheckOutage[];
  /** When speed tests failed. */
  failedSpots?: number[];
  /** The access points' names, by BSSID. */
  pointNames?: Record<string, string>;
};

/** The last check of a network, stored on the phone without secrets. */
export type NetCheckHistoryEntry = {
  testData: NetCheckTest;
  network: Partial<NetworkRecord>;
  topoType?: string;
  topoInfo?: TopoInfo;
};

/** What the phone stores for a network: its last check, and a walk without a report so far. */
export type KeptChecks = Partial<NetCheckHistoryEntry> & { progress?: NetCheckTest };
