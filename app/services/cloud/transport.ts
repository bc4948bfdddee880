import { textToBase64 } from '#/core/base64';
import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { settings } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { type Body, exchange, fetchJson, fetchText, parseJson, type TransportOptions } from './exchange';
import { getNimbo4Url } from './hosts';
import { RequestError } from './RequestError';

export type { TransportOptions } from './exchange';
export { RequestError } from './RequestError';

/** A device's own reply, unchanged; 0 is success, 2 an ended session. */
export type DeviceReply<T = unknown> = {
  code: number;
  msg?: string;
  error?: string;
  data?: T;
  [field: string]: unknown;
};

const FORM = 'application/x-www-form-urlencoded;charset=UTF-8';
const DEVICE_TIMEOUT = 8000;
const CLOUD_TIMEOUT = 10000;
const PAUSE = 1500;

const urlOf = (host: string, path: string, sid?: string | number | null) => {
  const base = host.includes('http') ? host : `http://${host}`;
  return new URL(base + (sid === undefined ? path : path.replace('{sid}', () => encodeURIComponent(`${sid ?? ''}`))))
    .href;
};

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Tries again after a time-out and after nothing else. No try asked for: nothing is sent and nothing comes back. */
const repeat = async <T>(
  options: TransportOptions,
  defaultTries: number,
  work: () => Promise<T>,
): Promise<T | undefined> => {
  const tries = options.retryTimes ?? defaultTries;
  for (let left = tries - 1; left >= 0; left--) {
    try {
      return await work();
    } catch (error) {
      if (!left || !(error instanceof RequestError) || error.kind !== 'timeout') throw error;
      await pause(options.intervalMs ?? PAUSE);
    }
  }
  return undefined;
};

const asText = (body: unknown) => (typeof body === 'string' ? body : JSON.stringify(body));

const withHeaders = (
  options: TransportOptions,
  headers: Record<string, string>,
  method = 'POST',
): TransportOptions => ({
  ...options,
  method,
  headers: { ...options.headers, ...headers },
});

const devicePost = async <T>(
  url: string,
  body: unknown,
  options: TransportOptions,
  timeout: number,
  log: boolean,
): Promise<DeviceReply<T>> => {
  const form = withHeaders(options, { 'Content-Type': 'application/x-www-form-urlencoded' });
  const reply = await repeat(options, url.includes('/auth') ? 1 : 2, () =>
    fetchJson<DeviceReply<T>>(url, asText(body), form, timeout, log),
  );
  return reply ?? { code: -1000, error: I18n.t('common.noAccess') };
};

// biome-ignore lint/suspicious/noExplicitAny: every module answers with data of its own
type Data = any;

/** A command to the device at the default management address; `second` chooses the other default address. */
export const kestroPost = async <T = Data>(
  path: string,
  sid: string | number | null | undefined,
  body: unknown = {},
  options: TransportOptions = {},
  timeout = DEVICE_TIMEOUT,
  second = false,
  log = true,
) => {
  const { kestro, kestro254 } = settings.endpoints;
  return devicePost<T>(urlOf(second ? kestro254 : kestro, path, sid ?? null), body, options, timeout, log);
};

/** The same to a device at a given address. */
export const kestroPostUrl = async <T = Data>(
  host: string,
  path: string,
  sid: string | number | null | undefined,
  body: unknown = {},
  options: TransportOptions = {},
  timeout = DEVICE_TIMEOUT,
  _unused?: unknown,
  log = true,
) => devicePost<T>(urlOf(host, path, sid ?? null), body, options, timeout, log);

/** A command to a command-line router, which has no session in its path. */
export const kovKestroPostUrl = async <T = Data>(
  host: string,
  path: string,
  body: unknown = {},
  options: TransportOptions = {},
  timeout = DEVICE_TIMEOUT,
  log = true,
) => devicePost<T>(urlOf(host, path), body, options, timeout, log);

/** A text to the web pages of a managed switch. */
export const tazPostUrl = async (
  host: string,
  path: string,
  body: unknown = '',
  options: TransportOptions = {},
  timeout = DEVICE_TIMEOUT,
  log = true,
) => {
  const url = urlOf(host, path);
  const asked = withHeaders(
    options,
    options.headers?.['Content-Type'] ? {} : { 'Content-Type': 'application/text' },
    options.method ?? 'POST',
  );
  const reply = await repeat(options, url.includes('login.do') ? 1 : 3, () =>
    fetchText(url, asText(body), asked, timeout, log),
  );
  return reply ? { code: 0, ...reply } : { code: -1000, error: I18n.t('common.noAccess') };
};

const formOf = (record: Record<string, unknown>) =>
  Object.entries(record)
    .flatMap(([name, value]) => (Array.isArray(value) ? value.map((each) => [name, each]) : [[name, value]]))
    .map(([name, value]) => `${encodeURIComponent(`${name}`)}=${encodeURIComponent(`${value}`)}`)
    .join('&');

type SwitchReply = Body & { msg?: string; [field: string]: Data };

const switchExchange = async (
  method: string,
  host: string,
  path: string,
  password: string,
  body: unknown,
  options: TransportOptions,
  timeout: number,
  log: boolean,
): Promise<SwitchReply> => {
  try {
    const url = urlOf(host, path);
    const asked = withHeaders(
      options,
      {
        'Content-Type': FORM,
        'Req-From': 'mobile',
        // A caller that has answered the switch's challenge hands over the finished value.
        Authorization: password.startsWith('Digest username=')
          ? password
          : `Basic ${textToBase64(`${DEVICE_ADMIN_USER}:${password}`)}`,
      },
      method,
    );
    const reply = await repeat(options, url.includes('/auth') ? 1 : 2, () =>
      fetchJson<SwitchReply>(url, body, asked, timeout, log),
    );
    if (!reply) return { code: -1000, msg: I18n.t('common.noAccess') };
    return reply.result ? { ...reply, msg: reply.result as string } : reply;
  } catch (error) {
    const { message: msg, kind } = error as RequestError;
    if (kind === 'session') return { code: 401, msg: I18n.t('netBridgeMng.pwdError') };
    return { code: kind === 'offline' ? -1001 : 3, msg };
  }
};

/** A form to the web pages of a smart switch. Never fails: a refusal or a missing answer is a `code` with its `msg`. */
export const loqKestroPostUrl = (
  host: string,
  path: string,
  password: string,
  body: Record<string, unknown> = {},
  options: TransportOptions = {},
  timeout = DEVICE_TIMEOUT,
  log = true,
) => switchExchange('POST', host, path, password, formOf(body), options, timeout, log);

/** A page of a smart switch. Never fails. */
export const loqKestroGetUrl = (
  host: string,
  path: string,
  password: string,
  _body: unknown = {},
  options: TransportOptions = {},
  timeout = DEVICE_TIMEOUT,
  log = true,
) => switchExchange(options.method ?? 'GET', host, path, password, undefined, options, timeout, log);

/** Whether the last cloud exchange was answered. */
export let cloudReachable = false;

const login = () => store.getState().app.nimboAuth;

const noAccess = (origin: unknown) => {
  const { code = 0, kind = 'other' } = origin instanceof RequestError ? origin : {};
  return new RequestError(I18n.t('common.noAccess'), code, kind, origin);
};

/** A plain text is handed on as it is, but neither JSON that was cut off nor the page of somebody in between. */
const cloudExchange = async (
  url: string,
  method: string,
  body: unknown,
  options: TransportOptions,
  timeout: number,
  log: boolean,
) => {
  const isForm = typeof FormData !== 'undefined' && body instanceof FormData;
  const { 'Content-Type': given, ...headers } = options.headers ?? {};
  const type = isForm ? undefined : (given ?? (body === undefined ? undefined : 'application/json'));
  const reply = await exchange(
    new URL(url).href,
    body === undefined || isForm ? body : asText(body),
    { ...options, method, headers: { ...headers, ...(type ? { 'Content-Type': type } : {}) } },
    timeout,
    log,
  );
  const parsed = parseJson(reply.text);
  const isBroken = parsed === undefined && /^\s*[<{[]/.test(reply.text);
  if (isBroken || (reply.status >= 400 && typeof (parsed as Body)?.code !== 'number')) {
    throw new RequestError(I18n.t('common.noAccess'), reply.status, 'other');
  }
  return (parsed ?? reply.text) as Data;
};

/** Ends the login that was used, and no later one. */
const expire = (key: string | undefined) => {
  if (key && login()?.key === key) store.dispatch(appActions.keyExpire());
};

const checked = async (
  base: string,
  path: string,
  method: string,
  body: unknown,
  options: TransportOptions,
  timeout: number,
  log: boolean,
) => {
  const { key, userFlag } = login() ?? {};
  const url =
    base +
    path
      .replace('{key}', () => encodeURIComponent(key ?? ''))
      .replace('{accessKey}', () => encodeURIComponent(key ?? ''))
      .replace('{userFlag}', () => encodeURIComponent(userFlag ?? ''));
  let reply: Data;
  try {
    reply = await cloudExchange(url, method, body, options, timeout, log);
    cloudReachable = true;
  } catch (error) {
    cloudReachable = false;
    throw noAccess(error);
  }
  if (reply?.code === 2 && `${reply.msg}`.includes('missing')) {
    cloudReachable = false;
    expire(key);
    throw new RequestError(I18n.t('cloudCommon.sessionNotValid'), 401, 'session', reply);
  }
  if (reply?.code === 17) {
    cloudReachable = false;
    expire(key);
    throw new RequestError(I18n.t('account.errorAccount'), 17, 'other', reply);
  }
  return reply;
};

type Post = <T = Data>(
  path: string,
  body?: unknown,
  options?: TransportOptions,
  timeout?: number,
  log?: boolean,
) => Promise<T>;
type Get = <T = Data>(path: string, options?: TransportOptions, timeout?: number, log?: boolean) => Promise<T>;

const poster =
  (base: () => string): Post =>
  (path, body = {}, options = {}, timeout = CLOUD_TIMEOUT, log = true) =>
    checked(base(), path, 'POST', body, options, timeout, log);

const getter =
  (base: () => string): Get =>
  (path, options = {}, timeout = CLOUD_TIMEOUT, log = true) =>
    checked(base(), path, 'GET', undefined, options, timeout, log);

/** The cloud service: "{key}" in a path stands for the login key; an expired login ends here, for all callers. */
export const nimboPost = poster(() => settings.endpoints.nimbo);
export const nimboGet = getter(() => settings.endpoints.nimbo);
export const nimboGetIntl = getter(() => settings.endpoints.nimboIntl);
export const nimboPostIntl = <T = Data>(
  path: string,
  body: unknown = {},
  options: TransportOptions = {},
  timeout = CLOUD_TIMEOUT,
  log = true,
  base = '',
): Promise<T> => checked(base || settings.endpoints.nimboIntl, path, 'POST', body, options, timeout, log);

/** The account-integration service: "{userFlag}" and "{accessKey}" stand for the login's. */
export const nimbo4AIPost = poster(() => settings.endpoints.nimbo4AI);
export const nimbo4AIGet = getter(() => settings.endpoints.nimbo4AI);
export const nimbo4AIPostIntl = poster(() => settings.endpoints.nimbo4AIIntl);

/** These take a complete URL. */
export const nimbo4MarketPost = poster(() => '');
export const nimbo4MarketGet = getter(() => '');

const plain = async <T>(
  url: string,
  method: string,
  body: unknown,
  options: TransportOptions,
  timeout: number,
  log: boolean,
): Promise<T> => {
  try {
    return await cloudExchange(url, method, body, options, timeout, log);
  } catch (error) {
    throw noAccess(error);
  }
};

/** The version-4 platform, whose replies are handed on as they come. */
export const nimbo4Post: Post = (path, body = {}, options = {}, timeout = CLOUD_TIMEOUT, log = true) =>
  plain(getNimbo4Url() + path, 'POST', body, options, timeout, log);
export const nimbo4Get: Get = (path, options = {}, timeout = CLOUD_TIMEOUT, log = true) =>
  plain(getNimbo4Url() + path, 'GET', undefined, options, timeout, log);

export const commonPost = <T = Data>(
  base: string,
  path: string,
  body: unknown = {},
  options: TransportOptions = {},
  timeout = CLOUD_TIMEOUT,
  log = true,
): Promise<T> => plain(base + path, 'POST', body, options, timeout, log);

export const commonGet = <T = Data>(
  base: string,
  path: string,
  options: TransportOptions = {},
  timeout = CLOUD_TIMEOUT,
  log = true,
): Promise<T> => plain(base + path, 'GET', undefined, options, timeout, log);

export const get = <T = Data>(url: string): Promise<T> => plain(url, 'GET', undefined, {}, CLOUD_TIMEOUT, true);

/** A multipart form to an address that holds the login key and is therefore never logged. The caller watches the time. */
export const request2 = <T = Data>(
  url: string,
  { method, headers, data }: { method: string; headers?: Record<string, string>; data?: unknown },
): Promise<T> => plain(url, method, data, { headers }, 2 ** 31 - 1, false);
