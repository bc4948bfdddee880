import type { StopFlag } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';
import { UNREADABLE_ANSWER } from '#/services/RequestError';
import { DeviceError, hasSessionEnded, withMessage } from '../DeviceError';
import type { Host } from '../deviceCommand';
import { kestroLoginDev } from '../login';

/**
 * Signs in to a wireless bridge. Returns the session id, an empty text if the bridge refuses the password, or null if
 * `stopFlag` was set before. `enciphered`: the password is enciphered already.
 */
export const nbKestroLogin = async (
  weburl: Host & string,
  userName: string,
  password: string,
  maxTries: number,
  stopFlag: StopFlag,
  enciphered = false,
): Promise<string | null> => {
  try {
    return (await kestroLoginDev(weburl, userName, password, maxTries, stopFlag, false, enciphered, 10000)) ?? null;
  } catch (error) {
    // A device that counts the tries says how many are left.
    if (hasSessionEnded(error)) throw error;
    // Its reply has another form: it is too old, or no bridge.
    const isForeign = error instanceof DeviceError && error.code === UNREADABLE_ANSWER;
    const key = isForeign ? 'deviceCheck.reason5' : 'utils.stillUnableConnect';
    throw withMessage(I18n.t(key, { tryCount: maxTries + 1 }), error);
  }
};
