import type { DeviceRecord } from '#/model/devices/DeviceRecord';

/** An access point with its place in the configuration. */
export type RoamOptimizeAp = Partial<DeviceRecord> & {
  serialNumber: string;
  /** The kind of place that it is set up for. */
  optimizeScene?: string;
  /** Absent: in no group. */
  optimizeGroup?: string;
  /** How far it reaches, from 1 to 10. */
  optimizeLevel?: number;
  isChoose?: boolean;
};

export type RoamOptimizeGroup = {
  name: string;
  desc: string;
  /** Names of levels by their values. */
  levelData: Record<string, string>;
  list: RoamOptimizeAp[];
  level?: number;
};

export const MAX_LEVEL = 10;
export const MIN_LEVEL = 1;
