import type { DeviceLog } from '#/services/cloud/sceneConfig';

/** What a scene and a change of a network that is a scene already have apart. */
export type PushRules = {
  /** How long the devices may take when the cloud doesn't foretell it. */
  seconds: number;
  /** So many looks in a row may fail before the user is asked about the connection. */
  misses: number;
  /** What became of commands that don't count. */
  ignored: DeviceLog['status'][];
  /** After so many seconds without a command there was nothing to do. Without it the page waits for them to the end. */
  nothingAfter?: number;
};

export const sceneRules: PushRules = { seconds: 180, misses: 60, ignored: ['ABORT', 'NO_NEED'] };

export const changeRules: PushRules = {
  seconds: 60,
  misses: 40,
  ignored: ['ABORT', 'NO_NEED', 'OFFLINE'],
  nothingAfter: 10,
};
