import { store } from '#/core/store/store';
import { type CloudResult, failed, given } from '#/services/cloud/cloudCall';
import { nimbo4Get, nimbo4Post } from '#/services/cloud/transport';
import type { TransportOptions } from '#/services/exchange';

// biome-ignore lint/suspicious/noExplicitAny: each service of the platform answers in its own way
type PlatformAnswer = Record<string, any>;

/** Adds the login key to a path whose query names only the user. */
export const withLoginKey = (path: string) => path + given('&accessKey=', store.getState().app.nimboAuth?.key);

/** What the platform is told: who asks from which version, and what is stored. */
export type AppFields = {
  staId?: string;
  version?: number;
  accountId?: string;
  userFlag?: string;
  appVersion?: string;
  staOs?: string;
  scene?: string;
  config?: string;
};

/** Posts to a service of the version 4 platform that answers with `status_code` and `status_msg`. */
export const appPost = async <R = PlatformAnswer>(
  body: AppFields,
  path: string,
  options?: TransportOptions,
  timeout = 3000,
  log = true,
): Promise<CloudResult<R & { status_code: number }>> => {
  try {
    const reply = await nimbo4Post(path, body, options, timeout, log);
    return { ...reply, success: reply?.status_code === 0, msg: reply?.status_msg ?? '' };
  } catch (error) {
    return failed(error) as CloudResult<R & { status_code: number }>;
  }
};

/** Reads from a service of the version 4 platform that answers with `code` and `msg`. */
export const appGet = async <R = PlatformAnswer>(
  path: string,
  timeout = 10000,
): Promise<CloudResult<R & { totalCount: number; count: number }>> => {
  try {
    const reply = await nimbo4Get(path, {}, timeout);
    const { code, msg, totalCount, count } = reply ?? {};
    return { ...reply, success: code === 0, msg: msg ?? '', totalCount: totalCount ?? 0, count: count ?? 0 };
  } catch (error) {
    return failed(error) as CloudResult<R & { totalCount: number; count: number }>;
  }
};
