import { Refused } from '#/core/changes/ensureSuccess';
import { given, route } from '#/core/constants/paths/route';
import { Urls } from '#/core/constants/Urls';
import { appEvents } from '#/core/events';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import {
  commonGet,
  nimbo4AIGet,
  nimbo4AIPost,
  nimbo4AIPostIntl,
  nimbo4Get,
  nimbo4Post,
  nimboGet,
  nimboGetIntl,
  nimboPost,
  nimboPostIntl,
} from '#/services/cloud/transport';
import { isSignedOut, RequestError } from '#/services/RequestError';

export { given, route };

/** How long the cloud's proxy waits for a service. Less than the phone waits, so that the phone still gets its answer. */
export const DEFAULT_PROXY_TIMEOUT_MS = 8000;

/**
 * One cloud call. `R` names the reply's own fields: `(sn: string): Row<{ ports: Port[] }> => ({ … })`.
 *
 * Most calls go through the cloud's proxy, which completes "access_token=" at the end of the route.
 */
export type CloudRequest<R = object> = {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** Written with the `route` tag whenever it holds a value. */
  route: string;
  data?: unknown;
  /** How long the proxy lets the service take; other roads have no such limit. */
  timeout?: number;
  /** How long the phone waits for the reply; the transport's own default when absent. */
  wait?: number;
  /** Keeps the exchange out of the log. */
  quiet?: boolean;
  via?: keyof typeof roads;
  /** What the cloud may leave out because it is empty. An answer without any of it may also be half of one: it is asked for again. */
  mayLack?: string[];
  /** Laid over the result when the request itself fails, such as `failText('utils.importDevFail')`. */
  failure?: Partial<R> & { code?: number; msg?: string };
};

/** How long the phone waits when it uploads pictures, in milliseconds. The line may be slow. */
export const UPLOAD = 120000;

/** How the cloud knows a network; network records hold these. */
export type CloudNetwork = { lnid?: string; nimboGroupId?: number; tenantId?: number | null };

/** A network's number in the cloud. Absent when the cloud doesn't have the network; its services then refuse. */
export type GroupId = string | number | undefined;

/** The cloud's answer as it came. Any field can be missing. */
export type Reply<R = object> = Partial<R> & { code?: number; msg?: string };

/**
 * What a cloud call resolves to. `success` is true exactly when the cloud answered with `code` 0. `isUnanswered`: it went out,
 * and no proper answer came.
 */
export type CloudResult<R = object> = Partial<R> & {
  success: boolean;
  code?: number;
  msg: string;
  isUnanswered?: true;
};

/** What the proxy is asked to do. */
export type ProxyRequest = { method: string; route: string; data?: unknown; timeout: number };

const proxied = ({ method, route, data, timeout = DEFAULT_PROXY_TIMEOUT_MS }: CloudRequest): ProxyRequest => ({
  method,
  route,
  data,
  timeout,
});

type Get = (path: string, options?: object, wait?: number, log?: boolean) => Promise<unknown>;
type Post = (path: string, body: unknown, options?: object, wait?: number, log?: boolean) => Promise<unknown>;

const straight = (get: Get, post: Post) => (row: CloudRequest) =>
  row.method === 'GET'
    ? get(row.route, {}, row.wait, !row.quiet)
    : post(row.route, row.data ?? {}, {}, row.wait, !row.quiet);

/** For services whose address has no place for the login: they see by it that nobody speaks in another's name. */
const signed = () => ({ headers: { 'x-access-key': store.getState().app.nimboAuth?.key ?? '' } });

const roads = {
  proxy: (row: CloudRequest) => nimboPost(Urls.nimboPath.proxy, proxied(row), {}, row.wait, !row.quiet),
  /** For services that need no login. */
  proxyNoKey: (row: CloudRequest) => nimboPost(Urls.nimboPath.proxyNoKey, proxied(row), {}, row.wait, !row.quiet),
  proxyIntl: (row: CloudRequest) =>
    nimboPostIntl(Urls.nimboPath.nimbo4IntlProxy, proxied(row), signed(), row.wait, !row.quiet),
  /** The partner service. */
  partner: (row: CloudRequest) =>
    nimboPostIntl(Urls.nimboPath.partnerProxy, proxied(row), signed(), row.wait, !row.quiet),
  /** The route is a path on the cloud base itself; "{key}" in it becomes the login key. */
  direct: straight(nimboGet, nimboPost),
  directIntl: straight(nimboGetIntl, nimboPostIntl),
  /** Reads from services that need no login. They stand beside the base of the others. */
  open: ({ route, wait, quiet }: CloudRequest) =>
    commonGet(Urls.nimbo.replace(/\/cx(?=\/|$)/, ''), route, {}, wait, !quiet),
  /** The version 4 platform, and its account integration. */
  nimbo4: straight(nimbo4Get, nimbo4Post),
  /** Forms for the international platform. */
  nimbo4Intl: ({ route, data, wait, quiet }: CloudRequest) =>
    nimboPostIntl(route, data, signed(), wait, !quiet, Urls.nimbo4Intl),
  nimbo4AI: straight(nimbo4AIGet, nimbo4AIPost),
  nimbo4AIIntl: ({ route, data = {}, wait, quiet }: CloudRequest) =>
    nimbo4AIPostIntl(route, data, signed(), wait, !quiet),
};

/** Hears the code of whatever the cloud refuses, also where the caller makes something else of it. */
export const onRefusal = (listener: (code: number) => void) => appEvents.addListener('cloudRefusal', listener);

const exchange = async <R>(row: CloudRequest<R>): Promise<Reply<R>> => {
  const reply = (await roads[row.via ?? 'proxy'](row as CloudRequest)) as Reply<R>;
  if (typeof reply !== 'object' || !reply) throw new RequestError(I18n.t('common.noAccess'), 200, 'other', reply);
  if (reply.code) appEvents.emit('cloudRefusal', reply.code);
  return reply;
};

/** Sends a row and gives the cloud's answer as it came. Fails when there is none, or a text in its place. */
export const send = async <R>(row: CloudRequest<R>): Promise<Reply<R>> => {
  const reply = await exchange(row);
  const isHalf = reply.code === 0 && row.mayLack?.every((field) => !(reply as Record<string, unknown>)[field]);
  return isHalf ? exchange(row) : reply;
};

/** Sends a row and fails with the cloud's message unless the cloud accepted it. */
export const demand = async <R>(row: CloudRequest<R>): Promise<Reply<R>> => {
  const reply = await send(row);
  if (reply.code !== 0) throw new Refused(reply.msg, reply.code);
  return reply;
};

/** The list that an answer should hold. One without it says nothing of what there is, and is a failure. */
export const demandList = <T>(list: T[] | null | undefined): T[] => {
  if (!Array.isArray(list)) throw new Error(I18n.t('cloudCommon.noList'));
  return list;
};

/** The same for a document, which may be empty itself: over one that is unread nothing is written. */
export const demandDocument = <T extends object>(document: T | null | undefined): T => {
  if (!document) throw new Error(I18n.t('cloudCommon.noList'));
  return document;
};

/** What a failed request gives instead of an error. */
export const failed = (error: unknown): Pick<CloudResult, 'success' | 'code' | 'msg' | 'isUnanswered'> => ({
  success: false,
  msg: error instanceof Error ? error.message : String(error),
  ...(error instanceof Refused && { code: error.code }),
  ...((error as Partial<CloudResult>)?.isUnanswered && { isUnanswered: true }),
});

/** For `failure`: the operation's own text in place of the transport's. */
export const failText = (key: string) => ({ code: -1, msg: I18n.t(key) });

/**
 * Makes the function that sends such a row. It never fails: a request that did gives `success` false and a message.
 * Without `form` the result is the cloud's answer with `success`. With it the result holds `success`, `msg` and what
 * `form` makes of the answer, whose own `success` then wins.
 */
export function cloudCall<A extends unknown[], R = object>(
  row: (...args: A) => CloudRequest<R>,
): (...args: A) => Promise<CloudResult<R>>;
export function cloudCall<A extends unknown[], R, F extends object>(
  row: (...args: A) => CloudRequest<R>,
  form: (reply: Reply<R>) => F,
): (...args: A) => Promise<CloudResult<F>>;
export function cloudCall<A extends unknown[], R>(
  row: (...args: A) => CloudRequest<R>,
  form?: (reply: Reply<R>) => object,
) {
  return async (...args: A) => {
    let failure: CloudRequest<R>['failure'];
    try {
      const request = row(...args);
      failure = request.failure;
      const reply = await send(request);
      const success = reply.code === 0;
      const result = (form ? { success, ...form(reply) } : { ...reply, success }) as Reply & { success: boolean };
      const isUnanswered = !result.success && (result.code ?? reply.code) === undefined;
      return { ...result, msg: result.msg ?? reply.msg ?? '', ...(isUnanswered && { isUnanswered }) };
    } catch (error) {
      const result = failed(error);
      if (failure?.msg) console.log('cloud call failed:', result.msg);
      // Whoever has to sign in first learns that.
      return { ...result, ...failure, ...(isSignedOut(error) && { msg: result.msg }) };
    }
  };
}

/** A form: all of the answer but `code` and `msg` moves under `data`. */
export const underData = <R>({ code, msg, ...data }: Reply<R>) => ({ code, msg, data });
