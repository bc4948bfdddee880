import { isPrivateAddress } from '#/core/privateAddress';
import { withoutSecrets } from '#/core/telemetry/secretFields';
import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import { type HttpReply, send } from '#/platform/http';
import { RequestError, UNREADABLE_ANSWER } from './RequestError';

export type TransportOptions = {
  /** Tries in total, not extra tries. */
  retryTimes?: number;
  intervalMs?: number;
  headers?: Record<string, string>;
  method?: string;
  responseType?: 'json' | 'text';
  signal?: AbortSignal;
  onUploadProgress?: (event: { loaded: number; total?: number }) => void;
};

export type Body = { code?: number; msg?: unknown; result?: unknown };

const DEFAULT_TIMEOUT = 21000;

/** The log keeps hundreds of lines and searches each for secrets, so it holds only the start of a long text. */
const MAX_LOGGED_LENGTH = 4000;
const beginningOf = (text: string) =>
  text.length > MAX_LOGGED_LENGTH ? `${text.slice(0, MAX_LOGGED_LENGTH)}… (${text.length} characters)` : text;

/** Returns the sent data without its secrets, and only the start of a long text. */
const forLog = (data: unknown): unknown => {
  const [publicData] = withoutSecrets([data]);
  const text = typeof publicData === 'string' ? publicData : (JSON.stringify(publicData) ?? '');
  return text.length > MAX_LOGGED_LENGTH ? beginningOf(text) : publicData;
};

export const parseJson = (text: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
};

/**
 * Returns a signal that ends a request after the timeout, or when the caller's own `signal` does. `isLate` tells
 * whether it was the timeout. Call `release` at the end.
 */
const abortAfter = (timeout: number, signal?: AbortSignal) => {
  const controller = new AbortController();
  const abort = () => controller.abort();
  let isLate = false;
  const timer = setTimeout(() => {
    isLate = true;
    abort();
  }, timeout);
  signal?.addEventListener('abort', abort);
  if (signal?.aborted) abort();
  return {
    signal: controller.signal,
    isLate: () => isLate,
    release: () => {
      clearTimeout(timer);
      signal?.removeEventListener('abort', abort);
    },
  };
};

/**
 * Sends one HTTP request, ends it after the timeout, and logs it without secrets. Returns any HTTP answer, also an
 * error's; throws if none comes. Unencrypted requests may only go to private addresses. `timeoutText`: returns the
 * error's text for the user.
 */
export const exchange = async (
  url: string,
  data: unknown,
  options: TransportOptions,
  timeout = DEFAULT_TIMEOUT,
  log = true,
  timeoutText = tryLater,
): Promise<HttpReply> => {
  const method = options.method ?? 'GET';
  const { protocol, hostname } = new URL(url);
  if (protocol !== 'https:' && !isPrivateAddress(hostname)) {
    throw new RequestError(I18n.t('common.noAccess'), 0, 'other', 'only private addresses are spoken to in the clear');
  }
  const startedAt = Date.now();
  const logResult = (...parts: unknown[]) => {
    if (!log) return;
    const times = ['[set timeout]', timeout, '[time](ms)', Date.now() - startedAt];
    console.log(...withoutSecrets([method, url]), forLog(data ?? ''), ...withoutSecrets([...parts, ...times]));
  };
  const { signal, isLate, release } = abortAfter(timeout, options.signal);
  try {
    const { headers = {}, onUploadProgress } = options;
    const reply = await send({ url, method, data, headers, signal, onUploadProgress });
    logResult('[RESP]', reply.status, beginningOf(reply.text));
    return reply;
  } catch (error) {
    logResult('[FAILED]', isLate() ? 'timeout' : String(error));
    if (isLate()) throw new RequestError(timeoutText(), 0, 'timeout');
    throw new RequestError(I18n.t('common.noAccess'), 0, 'offline', String(error));
  } finally {
    release();
  }
};

/** Whether the refusal has a text of the device. Then it is returned as the reply, not thrown. */
const isExplained = (body: Body | undefined) => Number(body?.code) > 0 && typeof body?.msg === 'string';

/**
 * Returns the body of a refusal that has a text of the device, if `mayExplain` allows that. Throws any other refusal.
 */
const refusalBody = (reply: HttpReply, mayExplain: boolean): Body => {
  const body = parseJson(reply.text) as Body | undefined;
  const { status } = reply;
  if (status === 403 && body?.code === 2) {
    throw new RequestError(I18n.t('kestroCommon.sessionNotValid'), 401, 'session', body);
  }
  if (status === 500 && body?.code && body.result) return { code: body.code, msg: body.result };
  if (status !== 500 && mayExplain && isExplained(body)) return body as Body;
  if (status === 401) throw new RequestError(I18n.t('kestroCommon.invalidPassword'), 401, 'session', body);
  throw new RequestError(`${I18n.t('common.failed')} (${status})`, status, 'other', body ?? reply.text);
};

const isSuccessful = ({ status }: HttpReply) => status >= 200 && status < 300;

/**
 * Sends an HTTP request and returns the JSON of its answer, also of a refusal for which the device gives a reason.
 * Throws at any other refusal, if no answer comes, or if it isn't JSON.
 */
export const fetchJson = async <T = Body>(
  url: string,
  data: unknown,
  options: TransportOptions = {},
  timeout?: number,
  log?: boolean,
): Promise<T> => {
  const reply = await exchange(url, data, options, timeout, log);
  if (!isSuccessful(reply)) return refusalBody(reply, true) as T;
  const body = parseJson(reply.text);
  if (body === undefined || body === null) {
    if (log !== false) console.log('JSON parser error, text:', withoutSecrets(reply.text));
    throw new RequestError(I18n.t('kestroCommon.sessionNotValid'), UNREADABLE_ANSWER, 'other', reply.text);
  }
  return body as T;
};

export const fetchText = async (
  url: string,
  data: unknown,
  options: TransportOptions = {},
  timeout?: number,
  log?: boolean,
): Promise<{ data: string; headers: HttpReply['headers'] } | Body> => {
  const reply = await exchange(url, data, options, timeout, log, () => I18n.t('common.noAccess'));
  if (!isSuccessful(reply)) return refusalBody(reply, false);
  if (!reply.text) throw new RequestError(I18n.t('kestroCommon.sessionNotValid'), UNREADABLE_ANSWER);
  return { data: reply.text, headers: reply.headers };
};
