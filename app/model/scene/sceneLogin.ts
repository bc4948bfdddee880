import { withTimeout } from '#/core/helpers/time';
import { deviceAt } from '#/model/onSite/deviceAccess';
import { openWithPassword } from '#/model/onSite/knownPasswords';
import { demandOwnDevice } from '#/model/onSite/ownNetwork';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

const TRIES = 50;
const LOGIN_TIMEOUT_MS = 30000;

/**
 * Returns a session on a device of the network, or undefined if no password is right. Tries for a while, because the
 * device may be busy with new settings.
 */
export const sceneLogin = async (network: NetworkRecord, host: string): Promise<string | undefined> => {
  const stopFlag = { stop: false };
  const { open } = deviceAt(host, TRIES, stopFlag);
  const sid = (await withTimeout(openWithPassword(network, open), LOGIN_TIMEOUT_MS, stopFlag))?.session;
  if (sid) await demandOwnDevice(network, host, sid);
  return sid;
};
