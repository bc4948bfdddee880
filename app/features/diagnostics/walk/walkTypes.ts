import type { UpgradeCheckResult } from '#/features/upgrade';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ApEntry } from '#/services/device/deviceLists';

/**
 * A change of access point. Moments are milliseconds since the epoch, signals dBm. What the phone doesn't tell is absent.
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
 * What was measured where the installer stopped. Rates are Mbps with two decimals. What the phone doesn't tell is absent.
 */
export type NetCheckSpotResult = {
  type: 'speedTest';
  endTime: number;
  /** The spot's name. */
  remark: string;
  downloadSpeed: string;
  uploadSpeed: string;
  negotiateRate?: string;
  /** What the link can carry at best. */
  throughput?: string;
  rssi?: number;
  /** Undefined when it could not be measured. */
  isInterfereOk?: boolean;
  /** The Wi-Fis that were heard, as JSON. */
  scanResult: string;
  /** The access point that the phone was on. */
  connectApInfo: Partial<ApEntry> & { accessType?: string };
};

/** A time that the phone was not on the network's Wi-Fi. */
export type NetCheckOutage = { from: number; to: number };

export type CheckMark<T = 'checkStart' | 'checkEnd'> = { type: T; time: number };

export type NetDeviceStatus = {
  upgradeInfo: UpgradeCheckResult;
  aplist: ApEntry[];
  verifiedUserName: string;
};

/** What a walk through the building has shown. */
export type NetCheckTest = {
  netDeviceStatus: NetDeviceStatus;
  checkStart: CheckMark<'checkStart'>;
  checkEnd: CheckMark<'checkEnd'>;
  historyRoaming: NetCheckRoamEvent[];
  speedTestResult: NetCheckSpotResult[];
  /** Each signal of the walk, oldest first. */
  rssiAllyData: number[];
  outages?: NetCheckOutage[];
  /** The moments at which speed tests failed. */
  failedSpots?: number[];
  /** What access points are called, by their BSSIDs. */
  pointNames?: Record<string, string>;
};

/** The last check of a network, as the phone keeps it: without secrets. */
export type NetCheckHistoryEntry = {
  testData: NetCheckTest;
  network: Partial<NetworkRecord>;
  topoType?: string;
  topoInfo?: unknown;
};

/** What the phone keeps of a network: its last check, and a walk that has not come to its report yet. */
export type KeptChecks = Partial<NetCheckHistoryEntry> & { begun?: NetCheckTest };
