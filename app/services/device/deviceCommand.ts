import { ensureSuccess } from '#/core/changes/ensureSuccess';
import { Urls } from '#/core/constants/Urls';
import { I18n } from '#/core/text/I18n';
import { type DeviceReply, kestroPost, kestroPostUrl } from '#/services/device/transport';
import { unansweredMark } from '#/services/RequestError';
import type { Flag } from '../Flag';
import type { Only } from '../Only';
import { DeviceError, errorMessage, hasSessionEnded, textOf, withMessage } from './DeviceError';
import { parseData } from './parseData';

/**
 * What an operation does if the device refuses or doesn't answer.
 * - guarded: throws a text for the user: the session's end (`expired`), the device's own text, or `fallback`.
 * - record: returns the reply with `success` and `msg`, `isUnanswered` if no valid answer came, and `isSessionOver` if
 *   the session has ended.
 */
type Form = 'guarded' | 'record';

// biome-ignore lint/suspicious/noExplicitAny: every module answers with data of its own
export type DeviceData = any;
type End = { isUnanswered?: true; isSessionOver?: true };
export type DeviceResult<T = DeviceData> = End & {
  code: number;
  success: boolean;
  msg: string;
  data?: T;
  error?: string;
};

type Outcome<F extends Form, T> = Promise<F extends 'record' ? DeviceResult<T> : T>;

/** Address or URL; absent: the default address. */
export type Host = string | undefined;
/** A device's session. If it is absent or unknown to the device, the device answers that the session has ended. */
export type Sid = string | undefined;

type Method =
  | `${'devSta' | 'acConfig'}.${'get' | 'set'}`
  | `devConfig.${'get' | 'set' | 'add' | 'update' | 'del'}`
  | 'devCap.get'
  | 'cmdArr';

const paths = {
  cmd: '/cgi-bin/luci/api/cmd?auth={sid}',
  common: '/cgi-bin/luci/api/common?auth={sid}',
  system: '/cgi-bin/luci/api/system?auth={sid}',
  wireless: '/cgi-bin/luci/api/wireless?auth={sid}',
};

export type DeviceRequest<F extends Form, T> = {
  host?: Host;
  /** Without `host`: uses the second default address. */
  atSecondAddress?: boolean;
  sid?: Sid;

  method: Method | 'setQuickInfo' | 'reboot' | 'upgradeConfirm' | 'setRepeater' | 'getUpgradePykAllStatus';
  module?: string;
  /** The module's arguments, or a function that returns them. If it throws, the command ends as `form` says. */
  data?: unknown | (() => unknown);
  /** The reply's data may come as JSON text, which is then parsed. */
  noParse?: true;
  async?: 'true' | 'false';
  /** Further parameters. On paths other than `cmd` and `quickset`, all parameters. */
  params?: object | string;
  path?: keyof typeof paths | 'quickset';

  /** Waits 30 s instead of 8 s. */
  slow?: boolean;
  /** In milliseconds. Overrides `slow`. */
  timeout?: number;
  /** For actions that must not happen twice: the command isn't sent again if no answer comes in time. */
  once?: boolean;
  /** false keeps the exchange out of the log. */
  log?: boolean;

  form: F;
  /** A reply without data counts as a refusal. */
  needsData?: boolean;
  /** A `code` inside the data tells the progress of something. By default it means that a busy device refuses. */
  tellsState?: true;
  /** A `code` that comes as text counts as a refusal, even "0". */
  needsNumber?: true;
  /** The key of the text if the session has ended. False: the device's own text. */
  expired?: string | false;
  /** The key of the text if the device refuses. By default the device's own text. */
  refused?: string;
  /** The key of the text for all other failures. The text may show `{{reasonEn}}`. */
  fallback?: string | ((error: unknown) => string);
  /** For the form `guarded`: returns the text of every failure, in place of the texts above. */
  failureText?: (error: unknown) => string;
  /** For the form `record`: replaces fields of `{code: -1, success: false, msg}` if no readable reply came. */
  failure?: (error: unknown) => Partial<DeviceResult<T>>;
  /** Returns the result of a successful reply. By default the reply's data. */
  result?(data: DeviceData, reply: DeviceReply): T | Promise<T>;
  /** For the form `record`: `result` is called for a refusal, too. */
  readsRefusal?: true;
};

/**
 * What requests themselves write into `data`. Add `satisfies ModuleFields` there: then the compiler finds misspelt
 * names.
 */
export type ModuleFields = {
  /** What a module is asked for, if it can do several things. */
  func?: string;
  /** The devices that a command is for. An empty list or a null: the device that gets it. */
  sn?: (string | null)[];
  cmd?: string;
  /** Who gives the command. */
  user?: 'app' | 'mobile';
  action?: 'start';
  start?: '1';
  event?: 'connection_request';
  /** Which clients are listed. */
  devType?: 'all';
  dataType?: 'delayed';
  noParse?: true;
  /** Of application policies. */
  names?: string[];
  /** Of the library that recognises applications. */
  signature?: { version: string };
  /** Of routers that form a mesh. */
  rlink_enable?: Flag;
  routelist?: '';
  pairstatus?: '';
  /** Of bridges. */
  optimization?: 'start';
  model?: string;
};

type ResultOf<Row> = Row extends { result: (...args: never[]) => infer T } ? Awaited<T> : DeviceData;

/** For `result`: names the type of the data, as in `result: as<PortStatus[]>`. */
export const as = <T>(data: T) => data;

/** For `result`: the reply itself. */
export const whole = <T = DeviceData>(_: unknown, reply: DeviceReply) => reply as DeviceReply<T>;

type KestroCommand = { method: DeviceRequest<Form, unknown>['method']; params: object | string };

const bodyOf = async (request: DeviceRequest<Form, unknown>): Promise<KestroCommand> => {
  const { method, module, data, noParse, async, params, path = 'cmd' } = request;
  if (path !== 'cmd' && path !== 'quickset') return { method, params: params ?? {} };
  const moduleData = data instanceof Function ? await data() : data;
  return {
    method,
    params: { device: 'mobile', module, data: moduleData, noParse, async, ...(typeof params === 'object' && params) },
  };
};

const MISSING_CODE = -1000;
const SESSION_OVER = 2;

/** Some devices send the code as text. */
const codeOf = ({ needsNumber }: DeviceRequest<Form, unknown>, { code }: DeviceReply): number =>
  !needsNumber && /^-?\d+$/.test(`${code}`) ? Number(code) : (code ?? MISSING_CODE);

/**
 * Sends a command to a device. Returns the answer with its data parsed. `code` is 0 if the device has accepted the
 * command. Otherwise it is the answer's own code or, if that is 0, the one inside the data. Throws if no answer comes.
 */
const postCommand = async (request: DeviceRequest<Form, unknown>): Promise<DeviceReply> => {
  const { host, atSecondAddress, sid = '', path = 'cmd', log } = request;
  const route = path === 'quickset' ? Urls.kestroPath.quickset : paths[path];
  const body = await bodyOf(request);
  const options = request.once || request.method === 'devConfig.add' ? { retryTimes: 1 } : {};
  const timeout = request.timeout ?? (request.slow ? 30000 : 8000);
  const reply = host
    ? await kestroPostUrl(host, route, sid, body, options, timeout, undefined, log)
    : await kestroPost(route, sid, body, options, timeout, atSecondAddress, log);
  if (typeof reply !== 'object') throw new DeviceError(I18n.t('utils.netIsNotGoodTip'), MISSING_CODE);
  const replyCode = codeOf(request, reply);
  // With `noParse`, the device may send its data as JSON text.
  const isJsonText = request.noParse && replyCode === 0 && reply.data && typeof reply.data === 'string';
  const data = isJsonText ? parseData(reply.data) : reply.data;
  const codeInData = request.tellsState ? 0 : Number(data?.code);
  const code = replyCode || codeInData || 0;
  return { ...reply, code, data };
};

/** Returns the text of a refusal inside the data, where `err` is a text or a record with one. */
const errorTextIn = (data: DeviceData) => data?.err?.msg ?? data?.err;

/** Returns the result of a successful reply. Throws a `DeviceError` with the device's own text if it refuses. */
const runCommand = async <T>(request: DeviceRequest<Form, T>): Promise<T> => {
  const reply = await postCommand(request);
  const { code, data } = reply as DeviceReply<DeviceData>;
  const { needsData, expired = 'utils.kestroLoginExpireTip', refused } = request;
  if (code === 0 && (data || !needsData)) return request.result ? request.result(data, reply) : data;
  if (code === SESSION_OVER && expired) throw new DeviceError(I18n.t(expired), 401);
  const usualText = I18n.t(code === 0 ? 'utils.deviceBusy' : 'utils.deviceRefused');
  const text = errorTextIn(data) || (refused && I18n.t(refused)) || reply.error || reply.msg || usualText;
  if (code === SESSION_OVER) throw new DeviceError(`${text}`, 401);
  const isBusy = code === 0 || code === Number(data?.code);
  throw new DeviceError(`${text}`, code, isBusy ? 'busy' : 'other');
};

/** Returns the result of a successful reply. Throws with a text for the user in all other cases. */
const runGuarded = async <T>(request: DeviceRequest<Form, T>): Promise<T> => {
  try {
    return await runCommand(request);
  } catch (error) {
    const { failureText, fallback = 'utils.invalidOperateNowTip' } = request;
    if (failureText) throw withMessage(failureText(error), error);
    if (error instanceof DeviceError) throw error;
    const key = fallback instanceof Function ? fallback(error) : fallback;
    throw withMessage(I18n.t(key, { reasonEn: textOf(error) }), error);
  }
};

const endOf = (error: unknown): End => ({
  ...unansweredMark(error),
  ...(hasSessionEnded(error) && { isSessionOver: true }),
});

/** Returns what the device has answered, with `success` and `msg`. Never throws: without an answer, `code` is -1. */
const runForRecord = async <T>(request: DeviceRequest<Form, T>): Promise<DeviceResult<T>> => {
  try {
    const reply: DeviceReply<DeviceData> = await postCommand(request);
    const success = reply.code === 0 && (!request.needsData || !!reply.data);
    const data =
      (success || request.readsRefusal) && request.result ? await request.result(reply.data, reply) : (reply.data as T);
    const text = reply.msg || reply.error || (success ? '' : errorTextIn(reply.data));
    const isSessionOver = reply.code === SESSION_OVER;
    return { ...reply, success, msg: `${text ?? ''}`, data, ...(isSessionOver && { isSessionOver }) };
  } catch (error) {
    return { code: -1, success: false, msg: errorMessage(error), ...request.failure?.(error), ...endOf(error) };
  }
};

/**
 * Returns a function that runs one operation of the device web API, which `request` describes. How it ends if the device
 * refuses or doesn't answer depends on the request's `form`.
 *
 *     export const getMesh = deviceCommand({ method: 'devConfig.get', module: 'mesh', form: 'record' });
 *
 * is called with host, session id and, where the answer may be slow, true. An operation with arguments of its own is a
 * function from these to the request:
 *
 *     export const setMesh = deviceCommand((sid: Sid, on: boolean, slow?: boolean) => ({
 *       sid, slow, method: 'devConfig.set', module: 'mesh', data: { rlink_enable: `${on}` }, form: 'guarded',
 *     }));
 */
export function deviceCommand<A extends unknown[], Row extends DeviceRequest<Form, unknown>>(
  requestFor: (...args: A) => Only<keyof DeviceRequest<Form, unknown>, Row>,
): (...args: A) => Outcome<Row['form'], ResultOf<Row>>;
export function deviceCommand<F extends Form, T = DeviceData>(
  request: DeviceRequest<F, T>,
): (host: Host, sid: Sid, slow?: boolean) => Outcome<F, T>;
export function deviceCommand(
  request: DeviceRequest<Form, unknown> | ((...args: unknown[]) => DeviceRequest<Form, unknown>),
) {
  return async (...args: unknown[]) => {
    const completeRequest =
      request instanceof Function
        ? request(...args)
        : { ...request, host: args[0] as Host, sid: args[1] as Sid, slow: request.slow ?? (args[2] as boolean) };
    try {
      return await (completeRequest.form === 'record' ? runForRecord : runGuarded)(completeRequest);
    } catch (error) {
      console.log(`${completeRequest.method} ${completeRequest.module ?? ''} failed: ${textOf(error)}`);
      throw error;
    }
  };
}

/** Returns the data of a successful record. Throws if it isn't successful. */
export const dataOf = async <T>(reply: Promise<DeviceResult<T>>): Promise<T> => (await ensureSuccess(reply)).data as T;

/** Returns the result of a `guarded` command as a record, whose `code` is -1 if the command has failed. */
export const toRecord = <T>(command: Promise<T>): Promise<DeviceResult<T>> =>
  command.then(
    (data) => ({ code: 0, success: true, msg: '', data }),
    (error) => ({ code: -1, success: false, msg: errorMessage(error), data: '' as DeviceData, ...endOf(error) }),
  );

/** Fields of a `guarded` command whose failures all show the device's own text, as "Error: busy". */
export const inDeviceWords = { form: 'guarded', expired: false, failureText: textOf } as const;
