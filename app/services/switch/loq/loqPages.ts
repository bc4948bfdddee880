import { tryLater } from '#/core/text/tryLater';
import { loqKestroGetUrl, loqKestroPostUrl } from '#/services/switch/transport';

/**
 * What a smart switch answers. `code` 0 is success; 401 a refused login, -1001 a switch that can't be reached, whose
 * address may have changed.
 */
export type LoqReply<T = unknown> = { code: number; msg: string; data?: T; isUnanswered?: true };

const toReply = <T>({ code = -1, msg, data, isUnanswered }: Partial<LoqReply<T>>): LoqReply<T> => ({
  code,
  msg: msg || (code === 0 ? '' : tryLater()),
  data,
  ...(isUnanswered && { isUnanswered }),
});

export const readPage = async <T>(host: string, token: string, path: string): Promise<LoqReply<T>> =>
  toReply<T>(await loqKestroGetUrl(host, path, token));

/** The fields of a smart switch's forms. Ports count from 0. */
export type LoqForm = {
  /** What a page with several forms does. */
  cmd?: string;
  vlanid?: number | string | (number | string)[];
  port?: number | number[];
  /** One port, for forms that call it so; also a list as text. */
  portid?: number | string | number[];
  native?: number | string;
  permit?: (number | string)[];
  enable?: unknown;
  /** Speed and duplex as one code. */
  dup?: number;
  /** Flow control. */
  fc?: 1 | 0;
  /** Of VLANs, or how firmware comes. */
  mode?: '1' | 'http';
  password?: string;
  hostname?: string;
};

/** Sends a form only once: it may have been carried out even if its answer is lost. */
export const writePage = async <T>(
  host: string,
  token: string,
  path: string,
  form: LoqForm = {},
  timeout = 8000,
): Promise<LoqReply<T>> => toReply<T>(await loqKestroPostUrl(host, path, token, form, { retryTimes: 1 }, timeout));
