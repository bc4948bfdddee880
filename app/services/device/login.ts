import { kestroMsgMap } from '#/core/helpers/kestroMsgMap';
import { addNoAnswerHint } from '#/core/helpers/phoneWords';
import { commonDelay, type StopFlag } from '#/core/helpers/time';
import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { encipher } from '#/core/textCipher';
import { type DeviceReply, kestroPost, kestroPostUrl } from '#/services/device/transport';
import { RequestError, UNREADABLE_ANSWER } from '#/services/RequestError';
import { DeviceError, errorMessage, withMessage } from './DeviceError';

const PATH = '/cgi-bin/luci/api/auth';
/** What a device answers while it is locked: "too many failures". */
const LOCKED = '失败次数超限';

/** Returns the password as it is sent to a device. */
export const encipherDevicePassword = (password: string): string =>
  encipher(password, settings.deviceKey).replace(/\s+/g, '');

type KestroLoginRequest = {
  method: 'login';
  /** `time`: whole seconds since the epoch. */
  params: { username: string; password: string; encry: true; time: string };
};

const loginRequest = (password: string, enciphered: boolean): KestroLoginRequest => ({
  method: 'login',
  params: {
    username: settings.deviceAdminUser,
    password: enciphered ? password : encipherDevicePassword(password),
    encry: true,
    time: `${Date.now()}`.slice(0, 10),
  },
});

type Post = (request: KestroLoginRequest) => Promise<DeviceReply<{ sid?: string } | undefined>>;

/** `refusal`: a text for the user from devices that count wrong passwords, else empty. */
type LoginAnswer = { sid: string } | { refusal: string };

/**
 * Tries once to log in. Throws if the device neither accepts nor refuses the password. A locked device doesn't check
 * it: its error has the kind `busy` and a text for the user.
 */
const signIn = async (post: Post, password: string, enciphered: boolean): Promise<LoginAnswer> => {
  try {
    const { code, data, error, msg } = await post(loginRequest(password, enciphered));
    if (code === 0) return data?.sid ? { sid: data.sid } : { refusal: '' };
    const reason = `${error || msg || code}`;
    const refusal = kestroMsgMap(reason);
    if (reason.includes(LOCKED)) throw new DeviceError(refusal, 401, 'busy');
    if (refusal || /密码|password/i.test(reason)) return { refusal };
    throw new Error(reason);
  } catch (error) {
    if (error instanceof RequestError && error.kind === 'session') return { refusal: '' };
    throw error;
  }
};

/**
 * Signs in to a device and returns the session id, or undefined if `stopFlag` was set before. If the device refuses the
 * password, throws the device's text for the user, or returns an empty text if there is none. Tries again only if no
 * clear answer comes, up to `tryLimit` times: each further wrong password could lock the administrator out.
 */
const signInLoop = async (
  post: Post,
  password: string,
  tryLimit: number,
  stopFlag: StopFlag,
  enciphered: boolean,
): Promise<string | undefined> => {
  for (let failures = 1; !stopFlag.stop; failures++) {
    try {
      const answer = await signIn(post, password, enciphered);
      if ('sid' in answer) return answer.sid;
      console.log('the device refused the password', answer.refusal);
      if (!answer.refusal) return '';
      throw new DeviceError(answer.refusal, 401);
    } catch (error) {
      if (error instanceof DeviceError) throw error;
      console.log(`device login failed ${failures} times: ${errorMessage(error)}`);
      if (error instanceof RequestError && error.code === UNREADABLE_ANSWER) {
        throw new DeviceError(I18n.t('utils.notSupportOldModelDev'), UNREADABLE_ANSWER);
      }
      await commonDelay(500);
      if (failures > tryLimit) {
        const text = I18n.t('utils.tryConnNTime', { tryCountEn: failures });
        throw withMessage(error instanceof RequestError && !error.code ? addNoAnswerHint(text) : text, error);
      }
    }
  }
  return undefined;
};

/** Tries once to log in at the default address. Throws if the device neither accepts nor refuses the password. */
export const kestroSignIn = (password: string, enciphered: boolean) =>
  signIn((body) => kestroPost(PATH, '', body, {}, 6000), password, enciphered);

/**
 * Logs in at the default address, or with `atSecondAddress` at the second one. The user name is the same for every
 * device.
 */
export const kestroLogin = (
  _user: string,
  password: string,
  tryLimit: number,
  stopFlag: StopFlag,
  atSecondAddress = false,
  enciphered = false,
) =>
  signInLoop((body) => kestroPost(PATH, '', body, {}, 8000, atSecondAddress), password, tryLimit, stopFlag, enciphered);

/** Logs in at a given address or URL. */
export const kestroLoginDev = (
  host: string,
  _user: string,
  password: string,
  tryLimit: number,
  stopFlag: StopFlag,
  _unused?: boolean,
  enciphered = false,
  timeout = 8000,
) => signInLoop((body) => kestroPostUrl(host, PATH, '', body, {}, timeout), password, tryLimit, stopFlag, enciphered);

export type LoginResult = { success: boolean; msg: string; kestroSid?: string };

/**
 * Signs in to a device. Never throws: the result has the session, or says why the login failed. `tryLimit`: how often
 * it is tried again if no clear answer comes. `enciphered`: the password is enciphered already.
 */
export const loginKestro = async (
  host: string,
  user: string,
  password: string,
  tryLimit: number,
  stopFlag: StopFlag,
  enciphered = false,
  timeout = 8000,
): Promise<LoginResult> => {
  try {
    const kestroSid = await kestroLoginDev(host, user, password, tryLimit, stopFlag, true, enciphered, timeout);
    return { success: true, msg: '', kestroSid };
  } catch (error) {
    return { success: false, msg: errorMessage(error) };
  }
};
