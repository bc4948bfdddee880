import { isPrivateAddress } from '#/core/privateAddress';
import { withoutSecrets } from '#/core/telemetry/secretFields';
import { I18n } from '#/core/text/I18n';
import { tryLater } from '#/core/text/tryLater';
import { type HttpReply, send } from '#/platform/http';
import { RequestError } from './RequestError';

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
const shortened = (data: unknown): unknown => {
  const [open] = withoutSecrets([data]);
  const text = typeof open === 'string' ? open : (JSON.stringify(open) ?? '');
  return text.length > MAX_LOGGED_LENGTH ? beginningOf(text) : open;
};

export const parseJson = (text: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
};

/** Sends one HTTP request with a timeout, and logs it. Throws if no HTTP answer comes. */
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
  const start = Date.now();
  const cancel = new AbortController();
  let late = false;
  const timer = setTimeout(() => {
    late = true;
    cancel.abort();
  }, timeout);
  const stop = () => cancel.abort();
  options.signal?.addEventListener('abort', stop);
  if (options.signal?.aborted) stop();
  const line = (...parts: unknown[]) => {
    if (!log) return;
    const times = ['[set timeout]', timeout, '[time](ms)', Date.now() - start];
    console.log(...withoutSecrets([method, url]), shortened(data ?? ''), ...withoutSecrets([...parts, ...times]));
  };
  try {
    const reply = await send({
      url,
      method,
      data,
      headers: options.headers ?? {},
      signal: cancel.signal,
      onUploadProgress: options.onUploadProgress,
    });
    line('[RESP]', reply.status, beginningOf(reply.text));
    return reply;
  } catch (error) {
    line('[FAILED]', late ? 'timeout' : String(error));
    if (late) throw new RequestError(timeoutText(), 0, 'timeout');
    throw new RequestError(I18n.t('common.noAccess'), 0, 'offline', String(error));
  } finally {
    clearTimeout(timer);
    options.signal?.removeEventListener('abort', stop);
  }
};

/** Whether the refusal has a text of the device. Then it is returned as the reply, not thrown. */
const isExplained = (body: Body | undefined) => Number(body?.code) > 0 && typeof body?.msg === 'string';

const refusalBody = (reply: HttpReply, explains: boolean): Body => {
  const body = parseJson(reply.text) as Body | undefined;
  const { status } = reply;
  if (status === 403 && body?.code === 2) {
    throw new RequestError(I18n.t('kestroCommon.sessionNotValid'), 401, 'session', body);
  }
  if (status === 500 && body?.code && body.result) return { code: body.code, msg: body.result };
  if (status !== 500 && explains && isExplained(body)) return body as Body;
  if (status === 401) throw new RequestError(I18n.t('kestroCommon.invalidPassword'), 401, 'session', body);
  throw new RequestError(`${I18n.t('common.failed')} (${status})`, status, 'other', body ?? reply.text);
};

const succeeded = ({ status }: HttpReply) => status >= 200 && status < 300;

export const fetchJson = async <T = Body>(
  url: string,
  data: unknown,
  options: TransportOptions = {},
  timeout?: number,
  log?: boolean,
): Promise<T> => {
  const reply = await exchange(url, data, options, timeout, log);
  if (!succeeded(reply)) return refusalBody(reply, true) as T;
  const body = parseJson(reply.text);
  if (body === undefined || body === null) {
    if (log !== false) console.log('JSON parser error, text:', withoutSecrets(reply.text));
    throw new RequestError(I18n.t('kestroCommon.sessionNotValid'), 501, 'other', reply.text);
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
  if (!succeeded(reply)) return refusalBody(reply, false);
  if (!reply.text) throw new RequestError(I18n.t('kestroCommon.sessionNotValid'), 501);
  return { data: reply.text, headers: reply.headers };
};
