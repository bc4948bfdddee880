import type { DeviceLog } from '#/services/cloud/sceneConfig';

/** The rules that differ between a new scene and a change of an existing one. */
export type PushRules = {
  /** How long the devices may take if the cloud gives no estimate. */
  maxSeconds: number;
  /** How many reads in a row may fail before the user is asked about the connection. */
  maxMisses: number;
  /** Commands in these states don't count. */
  ignoredStates: DeviceLog['status'][];
  /**
   * After this many seconds without a command, the change counts as done. Without it, the page waits until the time is
   * up.
   */
  maxIdleSeconds?: number;
};

export const sceneRules: PushRules = { maxSeconds: 180, maxMisses: 60, ignoredStates: ['ABORT', 'NO_NEED'] };

export const changeRules: PushRules = {
  maxSeconds: 60,
  maxMisses: 40,
  ignoredStates: ['ABORT', 'NO_NEED', 'OFFLINE'],
  maxIdleSeconds: 10,
};
