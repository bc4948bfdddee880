import type { DeviceLog } from '#/services/cloud/sceneConfig';

/** The rules that differ between a new scene and a change of an existing one. */
export type PushRules = {
  /** How long the devices may take if the cloud gives no estimate. */
  seconds: number;
  /** How many reads in a row may fail before the user is asked about the connection. */
  misses: number;
  /** Commands in these states don't count. */
  ignored: DeviceLog['status'][];
  /** After this many seconds without a command, the change counts as done. Without it, the page waits until the time is up. */
  nothingAfter?: number;
};

export const sceneRules: PushRules = { seconds: 180, misses: 60, ignored: ['ABORT', 'NO_NEED'] };

export const changeRules: PushRules = {
  seconds: 60,
  misses: 40,
  ignored: ['ABORT', 'NO_NEED', 'OFFLINE'],
  nothingAfter: 10,
};
