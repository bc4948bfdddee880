import { textToBase64 } from '#/core/base64';
import { DEVICE_ADMIN_USER } from '#/core/deviceAccount';
import { I18n } from '#/core/text/I18n';
import { asText, DEVICE_TIMEOUT, deviceUrl, repeat } from '#/services/device/transport';
import { type Body, fetchJson, fetchText, type TransportOptions } from '#/services/exchange';
import { type RequestError, unansweredMark } from '#/services/RequestError';
import { switchCodes } from './SwitchPort';

/** Sends a text to the web pages of a managed switch. */
export const tazPostUrl = async (
  host: string,
  path: string,
  body: unknown = '',
  options: TransportOptions = {},
  timeout = DEVICE_TIMEOUT,
  log = true,
) => {
  const url = deviceUrl(host, path);
  const headers = { 'Content-Type': 'application/text', ...options.headers };
  const isLogin = url.includes('login.do');
  const reply = await repeat(options, isLogin ? 1 : 3, () =>
    fetchText(url, asText(body), { method: 'POST', ...options, headers }, timeout, log),
  );
  return reply ? { code: 0, ...reply } : { code: switchCodes.silent, error: I18n.t('common.noAccess') };
};

/** Returns the fields as a web form. A list becomes several fields of the same name. */
const formOf = (record: Record<string, unknown>) => {
  const fields: string[] = [];
  for (const [name, value] of Object.entries(record)) {
    for (const item of [value].flat()) fields.push(`${encodeURIComponent(name)}=${encodeURIComponent(`${item}`)}`);
  }
  return fields.join('&');
};

/** `password`: a password, or the digest of one, which is sent as it is. */
const authorizationFor = (password: string) =>
  password.startsWith('Digest username=') ? password : `Basic ${textToBase64(`${DEVICE_ADMIN_USER}:${password}`)}`;

type SwitchReply = Body & { msg?: string };

/**
 * Sends a request to a smart switch on site. Never throws: if the switch refuses or doesn't answer, the result has a
 * `code` and a `msg`, which is the reason that the switch gives in `result`.
 */
const switchExchange = async (
  host: string,
  path: string,
  password: string,
  body: string | undefined,
  options: TransportOptions,
  timeout = DEVICE_TIMEOUT,
  log = true,
): Promise<SwitchReply> => {
  try {
    const url = deviceUrl(host, path);
    const headers = {
      ...options.headers,
      'Content-Type': 'application/x-www-form-urlencoded;charset=UTF-8',
      'Req-From': 'mobile',
      Authorization: authorizationFor(password),
    };
    const isLogin = url.includes('/auth');
    const reply = await repeat(options, isLogin ? 1 : 2, () =>
      fetchJson<SwitchReply>(url, body, { ...options, headers }, timeout, log),
    );
    if (!reply) return { code: switchCodes.silent, msg: I18n.t('common.noAccess') };
    return reply.result ? { ...reply, msg: reply.result as string } : reply;
  } catch (error) {
    const { message: msg, kind } = error as RequestError;
    if (kind === 'session') return { code: switchCodes.wrongPassword, msg: I18n.t('netBridgeMng.pwdError') };
    const code = kind === 'offline' ? switchCodes.unreachable : switchCodes.pageFailed;
    return { code, msg, ...unansweredMark(error) };
  }
};

/**
 * Sends a form to the web pages of a smart switch. Never throws: a refusal or a missing answer is a `code` with a
 * `msg`.
 */
export const loqKestroPostUrl = (
  host: string,
  path: string,
  password: string,
  body: Record<string, unknown> = {},
  options?: TransportOptions,
  timeout?: number,
  log?: boolean,
) => switchExchange(host, path, password, formOf(body), { ...options, method: 'POST' }, timeout, log);

/** Reads a page of a smart switch. Never throws. */
export const loqKestroGetUrl = (
  host: string,
  path: string,
  password: string,
  _body?: unknown,
  options?: TransportOptions,
  timeout?: number,
  log?: boolean,
) => switchExchange(host, path, password, undefined, { method: 'GET', ...options }, timeout, log);
