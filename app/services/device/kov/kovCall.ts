import { tryLater } from '#/core/text/tryLater';
import { kovKestroPostUrl } from '#/services/device/transport';
import { RequestError, unansweredMark } from '#/services/RequestError';
import { errorMessage } from '../DeviceError';
import type { DeviceData } from '../deviceCommand';

const NO_VALID_ANSWER = 1005;

/** The answer of a command-line router. `code` 1005: no valid answer; 401: the session has ended. */
export type KovReply<T = DeviceData> = { code: number; msg?: string; data?: T; isUnanswered?: true };

/** The command ran, but didn't return the requested data. */
export const NOTHING_FOUND = 1001;

/** The methods whose requests and answers aren't logged. */
const secretMethods = ['login', 'changPassword'];
/** The methods that are sent only once. `setInterface` may rename a line, which a second try wouldn't find. */
const singleMethods = ['changPassword', 'reboot', 'setInterface'];

/** What the router's methods are told. */
export type KovFields = {
  /** The session. */
  auth?: string;
  cmd?: string | string[];
  admin?: string;
  password?: string;
  /** Whether the password is enciphered. */
  encry?: boolean;
  master?: boolean;
  time?: string;
  networkid?: string;
  networkname?: string;
  parentid?: string | number;
  intfArr?: object[];
  /** How long the router waits before it changes its own address. */
  delay?: number;
};

/**
 * Returns the function that sends commands to `page`, one of the two at which a command-line router takes them. The
 * function never throws: `code` is 0 if all went well.
 */
const pageCall =
  (page: 'devConfig' | 'getStatus') =>
  async <T = DeviceData>(
    address: string,
    method: string,
    body: KovFields = {},
    timeout?: number,
  ): Promise<KovReply<T>> => {
    const path = `/${page}.php?a=${method}`;
    const options = singleMethods.includes(method) ? { retryTimes: 1 } : {};
    const isLogged = !secretMethods.includes(method);
    try {
      return await kovKestroPostUrl(`http://${address}:20099`, path, body, options, timeout, isLogged);
    } catch (error) {
      console.log(`the router did not answer ${method}: ${errorMessage(error)}`);
      const code = error instanceof RequestError ? error.code : 0;
      return { code: code || NO_VALID_ANSWER, msg: errorMessage(error), ...unansweredMark(error) };
    }
  };

/** Returns how a call ended, for a result with other data. */
export const endOf = ({ code, msg, isUnanswered }: KovReply): KovReply<never> => ({
  code,
  msg,
  ...(isUnanswered && { isUnanswered }),
});

/** Changes settings of a command-line router. Never throws. */
export const kovConfigCall = pageCall('devConfig');
/** Reads from a command-line router. Never throws. */
export const kovStatusCall = pageCall('getStatus');

/** A router as device lists contain it. */
export type Router = { localIp?: string; kestroSid?: string };

/** What each command printed, in the order asked; empty where it printed nothing. */
type Screen = { code: 0; msg: string; lines: { cmd: string; rsp: string }[] };

/** Runs reading commands on the router's command line. */
export const kovShow = async (
  address: string,
  auth: string,
  cmd: string[],
  timeout = 8000,
): Promise<Screen | (KovReply<never> & { lines?: undefined })> => {
  const reply = await kovStatusCall<Screen['lines']>(address, 'cliShow', { auth, cmd }, timeout);
  const { code, msg, data } = reply;
  if (code !== 0) return endOf(reply);
  if (!Array.isArray(data) || !data.length) return { code: NOTHING_FOUND, msg: tryLater() };
  const lines = data.map((line) => ({ cmd: `${line?.cmd}`, rsp: typeof line?.rsp === 'string' ? line.rsp : '' }));
  return { code: 0, msg: msg ?? '', lines };
};

/** Returns the document that a command printed, or undefined if it isn't JSON. */
export const parseOutput = (rsp: string | undefined): DeviceData => {
  try {
    return JSON.parse(rsp ?? '') ?? undefined;
  } catch {
    return undefined;
  }
};

/** Runs configuration commands. The lines end as on the router's own console. */
export const kovConfigure = (address: string, auth: string, lines: string[]) =>
  kovConfigCall(address, 'cliConfig', { auth, cmd: lines.join('\r\n') }, 8000);
