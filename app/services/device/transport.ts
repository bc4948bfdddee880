import { settings } from '#/core/settings';
import { I18n } from '#/core/text/I18n';
import { fetchJson, type TransportOptions } from '#/services/exchange';
import { RequestError } from '#/services/RequestError';
import { restoreLists } from './parseData';

/** A device's own reply, unchanged; 0 is success, 2 an ended session. */
export type DeviceReply<T = unknown> = {
  code: number;
  msg?: string;
  error?: string;
  data?: T;
};

/** Devices are on the phone's own Wi-Fi: they answer soon or not at all. */
export const DEVICE_TIMEOUT = 8000;
const RETRY_DELAY_MS = 1500;

export const deviceUrl = (host: string, path: string, sid?: string | number | null) => {
  const base = host.includes('http') ? host : `http://${host}`;
  return new URL(base + path.replace('{sid}', () => encodeURIComponent(`${sid ?? ''}`))).href;
};

/**
 * Tries again after a time-out, but after no other failure. With `retryTimes` 0, sends nothing and returns undefined.
 */
export const repeat = async <T>(
  { retryTimes, intervalMs = RETRY_DELAY_MS }: TransportOptions,
  defaultTries: number,
  work: () => Promise<T>,
): Promise<T | undefined> => {
  for (let triesLeft = (retryTimes ?? defaultTries) - 1; triesLeft >= 0; triesLeft--) {
    try {
      return await work();
    } catch (error) {
      if (!triesLeft || !(error instanceof RequestError) || error.kind !== 'timeout') throw error;
      await new Promise((resolve) => setTimeout(resolve, intervalMs));
    }
  }
  return undefined;
};

export const asText = (body: unknown) => (typeof body === 'string' ? body : JSON.stringify(body));

const devicePost = async <T>(
  url: string,
  body: unknown = {},
  options: TransportOptions = {},
  timeout = DEVICE_TIMEOUT,
  log = true,
): Promise<DeviceReply<T>> => {
  const headers = { ...options.headers, 'Content-Type': 'application/x-www-form-urlencoded' };
  const reply = await repeat(options, url.includes('/auth') ? 1 : 2, () =>
    fetchJson<DeviceReply<T>>(url, asText(body), { ...options, method: 'POST', headers }, timeout, log),
  );
  return restoreLists(reply) ?? { code: -1000, error: I18n.t('common.noAccess') };
};

// biome-ignore lint/suspicious/noExplicitAny: every module answers with data of its own
type Data = any;

/** A command to the device at the default management address; `atSecondAddress` chooses the other default address. */
export const kestroPost = async <T = Data>(
  path: string,
  sid: string | number | null | undefined,
  body?: unknown,
  options?: TransportOptions,
  timeout?: number,
  atSecondAddress?: boolean,
  log?: boolean,
) => {
  const { kestro, kestro254 } = settings.endpoints;
  return devicePost<T>(deviceUrl(atSecondAddress ? kestro254 : kestro, path, sid), body, options, timeout, log);
};

/** A command to a device at a given address. */
export const kestroPostUrl = async <T = Data>(
  host: string,
  path: string,
  sid: string | number | null | undefined,
  body?: unknown,
  options?: TransportOptions,
  timeout?: number,
  _unused?: unknown,
  log?: boolean,
) => devicePost<T>(deviceUrl(host, path, sid), body, options, timeout, log);

/** A command to a command-line router, which has no session in its path. */
export const kovKestroPostUrl = async <T = Data>(
  host: string,
  path: string,
  body?: unknown,
  options?: TransportOptions,
  timeout?: number,
  log?: boolean,
) => devicePost<T>(deviceUrl(host, path), body, options, timeout, log);
