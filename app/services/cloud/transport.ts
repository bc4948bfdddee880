import { settings } from '#/core/settings';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { type Body, exchange, parseJson, type TransportOptions } from '#/services/exchange';
import { RequestError } from '#/services/RequestError';
import { getNimbo4Url } from './hosts';

const CLOUD_TIMEOUT = 10000;

/** How a call is sent. `timeout` in milliseconds; `log` false keeps the exchange out of the log. */
type SendOptions = [options?: TransportOptions, timeout?: number, log?: boolean];

// biome-ignore lint/suspicious/noExplicitAny: every service answers with data of its own
type Data = any;

/** How many requests the cloud has answered since the start. */
export let cloudAnswerCount = 0;

/** How far the cloud's clock was ahead of the phone's at its last answer. */
let clockOffsetMs = 0;
/** The current time by the cloud's clock, to compare with times from the cloud. */
export const cloudNow = () => Date.now() + clockOffsetMs;

const currentLogin = () => store.getState().app.nimboAuth;

/**
 * Returns parsed JSON or a plain text. Throws for incomplete JSON and for web pages, such as the login page of a Wi-Fi.
 */
const bodyOf = ({ text, status }: Awaited<ReturnType<typeof exchange>>) => {
  const parsedBody = parseJson(text);
  const isBroken = parsedBody === undefined && /^\s*[<{[]/.test(text);
  const isErrorPage = status >= 400 && typeof (parsedBody as Body)?.code !== 'number';
  if (isBroken || isErrorPage) throw new RequestError('', status, 'other');
  return parsedBody ?? text;
};

/**
 * Sends a request to the cloud, by default with a JSON body, and returns the content of its answer. Throws if none
 * comes. Also notes how far the phone's clock differs from the cloud's.
 */
const cloudExchange = async (
  url: string,
  method: string,
  body: unknown,
  options: TransportOptions = {},
  timeout = CLOUD_TIMEOUT,
  log = true,
): Promise<Data> => {
  const isForm = typeof FormData !== 'undefined' && body instanceof FormData;
  const { 'Content-Type': ownType, ...headers } = options.headers ?? {};
  const usualType = body === undefined ? undefined : 'application/json';
  // A form gets its type from the phone, with the boundary between its parts.
  const type = isForm ? undefined : (ownType ?? usualType);
  const isPlain = body === undefined || isForm || typeof body === 'string';
  try {
    const reply = await exchange(
      new URL(url).href,
      isPlain ? body : JSON.stringify(body),
      { ...options, method, headers: { ...headers, ...(type ? { 'Content-Type': type } : {}) } },
      timeout,
      log,
    );
    const answeredAt = Date.parse(`${reply.headers.date}`);
    if (answeredAt) clockOffsetMs = answeredAt - Date.now();
    return bodyOf(reply);
  } catch (error) {
    const { code = 0, kind = 'other' } = error instanceof RequestError ? error : {};
    throw new RequestError(I18n.t('common.noAccess'), code, kind, error);
  }
};

/** Ends the login with this key, but no later login. */
const expireLogin = (key: string | undefined) => {
  if (key && currentLogin()?.key === key) store.dispatch(appActions.keyExpire());
};

/** Throws if the answer says that the login with this key has ended. Then signs the user out, too. */
const demandLogin = (reply: Data, key: string | undefined, isKeyed: boolean): void => {
  const { code, msg, status_code, status_msg } = reply ?? {};
  // "missing" means the login only if the request had a key, and in `status_msg` only if that names a key.
  const isMissing =
    isKeyed &&
    ((code === 2 && `${msg}`.includes('missing')) || (status_code === 2 && /key.* missing/i.test(`${status_msg}`)));
  if (!isMissing && code !== 17) return;
  if (isKeyed) expireLogin(key);
  if (isMissing) throw new RequestError(I18n.t('cloudCommon.sessionNotValid'), 401, 'session', reply);
  throw new RequestError(I18n.t('account.errorAccount'), 17, 'other', reply);
};

/**
 * Sends a request to the cloud, with the user's login in place of `{key}` and `{userFlag}` in the address. Signs the
 * user out if the cloud no longer accepts the login.
 */
const sendWithLogin = async (
  address: string,
  method: string,
  body: unknown,
  ...options: SendOptions
): Promise<Data> => {
  const { key, userFlag } = currentLogin() ?? {};
  const url = address
    .replace('{key}', () => encodeURIComponent(key ?? ''))
    .replace('{accessKey}', () => encodeURIComponent(key ?? ''))
    .replace('{userFlag}', () => encodeURIComponent(userFlag ?? ''));
  // If nobody is signed in, signed requests have an empty key.
  const isSigned = options[0]?.headers?.['x-access-key'] === (key ?? '');
  // Only if the request has the user's key, a refusal can mean that his login has ended.
  const isKeyed = url !== address || isSigned || (!!key && address.includes(encodeURIComponent(key)));
  const reply = await cloudExchange(url, method, body, ...options);
  demandLogin(reply, key, isKeyed);
  cloudAnswerCount++;
  return reply;
};

type Post = <T = Data>(path: string, body?: unknown, ...options: SendOptions) => Promise<T>;
type Get = <T = Data>(path: string, ...options: SendOptions) => Promise<T>;

const createPost =
  (base: () => string): Post =>
  (path, body = {}, ...options) =>
    sendWithLogin(base() + path, 'POST', body, ...options);

const createGet =
  (base: () => string): Get =>
  (path, ...options) =>
    sendWithLogin(base() + path, 'GET', undefined, ...options);

/** The cloud service. "{key}" in a path is replaced by the login key. */
export const nimboPost = createPost(() => settings.endpoints.nimbo);
export const nimboGet = createGet(() => settings.endpoints.nimbo);
export const nimboGetIntl = createGet(() => settings.endpoints.nimboIntl);
export const nimboPostIntl = <T = Data>(
  path: string,
  body: unknown = {},
  options?: TransportOptions,
  timeout?: number,
  log?: boolean,
  base = '',
): Promise<T> => sendWithLogin((base || settings.endpoints.nimboIntl) + path, 'POST', body, options, timeout, log);

/** The account integration. "{userFlag}" and "{accessKey}" in a path are replaced by the login's. */
export const nimbo4AIPost = createPost(() => settings.endpoints.nimbo4AI);
export const nimbo4AIGet = createGet(() => settings.endpoints.nimbo4AI);
export const nimbo4AIPostIntl = createPost(() => settings.endpoints.nimbo4AIIntl);

/** These take a complete URL. */
export const nimbo4MarketPost = createPost(() => '');
export const nimbo4MarketGet = createGet(() => '');

/** The version-4 platform. */
export const nimbo4Post = createPost(getNimbo4Url);
export const nimbo4Get = createGet(getNimbo4Url);

export const commonPost = <T = Data>(
  base: string,
  path: string,
  body: unknown = {},
  ...options: SendOptions
): Promise<T> => cloudExchange(base + path, 'POST', body, ...options);
export const commonGet = <T = Data>(base: string, path: string, ...options: SendOptions): Promise<T> =>
  cloudExchange(base + path, 'GET', undefined, ...options);
export const get = <T = Data>(url: string): Promise<T> => cloudExchange(url, 'GET', undefined);

/**
 * Sends a multipart form. Not logged, because the address contains the login key. Has no timeout: the caller sets one.
 */
export const request2 = <T = Data>(
  url: string,
  { method, headers, data }: { method: string; headers?: Record<string, string>; data?: unknown },
): Promise<T> => sendWithLogin(url, method, data, { headers }, 2 ** 31 - 1, false);
