import { tryLater } from '#/core/text/tryLater';
import { kovKestroPostUrl } from '#/services/device/transport';
import { RequestError, silenceOf } from '#/services/RequestError';
import { errorMessage } from '../DeviceError';
import type { DeviceData } from '../deviceCommand';

/** What a command-line router answers, or why it did not: 1005 without a proper answer, 401 for an ended session. */
export type KovReply<T = DeviceData> = { code: number; msg?: string; data?: T; isUnanswered?: true };

/** The command ran, but did not bring what was asked for. */
export const NOTHING_FOUND = 1001;

/** Their whole exchange stays out of the log. */
const secret = ['login', 'changPassword'];
/** With its type a line changes its name, which a second try would look for in vain. */
const onlyOnce = ['changPassword', 'reboot', 'setInterface'];

const pageCall =
  (page: 'devConfig' | 'getStatus') =>
  async <T = DeviceData>(
    address: string,
    method: string,
    body: object = {},
    timeout?: number,
  ): Promise<KovReply<T>> => {
    const path = `/${page}.php?a=${method}`;
    const options = onlyOnce.includes(method) ? { retryTimes: 1 } : {};
    try {
      return await kovKestroPostUrl(`http://${address}:20099`, path, body, options, timeout, !secret.includes(method));
    } catch (error) {
      console.log(`the router did not answer ${method}: ${errorMessage(error)}`);
      const code = error instanceof RequestError ? error.code : 0;
      return { code: code || 1005, msg: errorMessage(error), ...silenceOf(error) };
    }
  };

/** How a call ended, for a result of another form. */
export const endOf = ({ code, msg, isUnanswered }: KovReply): KovReply<never> => ({
  code,
  msg,
  ...(isUnanswered && { isUnanswered }),
});

/** Changes a router of the command-line family. Never fails. */
export const kovConfigCall = pageCall('devConfig');
/** Reads one. Never fails. */
export const kovStatusCall = pageCall('getStatus');

/** A router as the lists hold it. */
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

/** The document that a command printed; undefined when it is none. */
export const parsed = (rsp: string | undefined): DeviceData => {
  try {
    return JSON.parse(rsp ?? '') ?? undefined;
  } catch {
    return undefined;
  }
};

/** The lines end as the router's own console ends them. */
export const kovConfigure = (address: string, auth: string, lines: string[]) =>
  kovConfigCall(address, 'cliConfig', { auth, cmd: lines.join('\r\n') }, 8000);
