import { Refused } from '#/core/changes/ensureSuccess';
import { fieldIfGiven, route } from '#/core/constants/paths/route';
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
import type { Only } from '../Only';

export { fieldIfGiven as given, route };

/**
 * How many milliseconds the cloud's proxy waits for a service. Less than the phone waits, so that the phone still gets
 * its answer.
 */
export const DEFAULT_PROXY_TIMEOUT = 8000;

/**
 * One cloud call. `R` is the type of the reply's own fields: `(sn: string): CloudRequest<{ ports: Port[] }> => ({ … })`.
 *
 * Most calls go through the cloud's proxy, which completes "access_token=" at the end of the route.
 */
export type CloudRequest<R = object> = {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** If it contains values, write it with the `route` tag, which encodes them. */
  route: string;
  data?: unknown;
  /** How long the proxy waits for the service, in milliseconds. Only for calls through the proxy. */
  timeout?: number;
  /** How long the phone waits for the reply, in milliseconds. */
  wait?: number;
  /** Keeps the exchange out of the log. */
  quiet?: boolean;
  via?: keyof typeof services;
  /**
   * Fields that the cloud leaves out if empty, such as `data` or `info.list`. If one is missing, the answer may be
   * incomplete: the request is sent again.
   */
  mayLack?: string[];
  /** Replaces fields of the result if the request itself fails, such as `failText('utils.importDevFail')`. */
  failure?: Partial<R> & { code?: number; msg?: string };
};

/** How long the phone waits when it uploads pictures, in milliseconds. The line may be slow. */
export const UPLOAD_TIMEOUT_MS = 120000;

/** The fields of a network's record by which the cloud knows the network. */
export type CloudNetwork = { lnid?: string; nimboGroupId?: number; tenantId?: number | null };

/** A network's id in the cloud. Undefined if the network isn't in the cloud: its services then refuse. */
export type GroupId = string | number | undefined;

/** The cloud's answer, unchanged. Any field can be missing. */
export type Reply<R = object> = Partial<R> & { code?: number; msg?: string };

/** What a cloud call resolves to. */
export type CloudResult<R = object> = Partial<R> & {
  /** Whether the cloud answered with `code` 0. */
  success: boolean;
  code?: number;
  msg: string;
  /** The request was sent but got no valid answer: it may have been carried out. */
  isUnanswered?: true;
};

/** What the proxy is asked to do. */
export type ProxyRequest = {
  method: string;
  route: string;
  data?: unknown;
  timeout: number;
  /** How often the proxy asks a service that doesn't answer. */
  retryTimes?: number;
};

const proxyRequestOf = ({ method, route, data, timeout = DEFAULT_PROXY_TIMEOUT }: CloudRequest): ProxyRequest => ({
  method,
  route,
  data,
  timeout,
});

type Get = (path: string, options?: object, wait?: number, log?: boolean) => Promise<unknown>;
type Post = (path: string, body: unknown, options?: object, wait?: number, log?: boolean) => Promise<unknown>;

const withoutProxy = (get: Get, post: Post) => (request: CloudRequest) =>
  request.method === 'GET'
    ? get(request.route, {}, request.wait, !request.quiet)
    : post(request.route, request.data ?? {}, {}, request.wait, !request.quiet);

/** The login key as a header, for services that don't take it in the address. It proves who the user is. */
const readLoginHeader = () => ({ headers: { 'x-access-key': store.getState().app.nimboAuth?.key ?? '' } });

const services = {
  proxy: (request: CloudRequest) =>
    nimboPost(Urls.nimboPath.proxy, proxyRequestOf(request), {}, request.wait, !request.quiet),
  /** For services that need no login. */
  proxyNoKey: (request: CloudRequest) =>
    nimboPost(Urls.nimboPath.proxyNoKey, proxyRequestOf(request), {}, request.wait, !request.quiet),
  proxyIntl: (request: CloudRequest) =>
    nimboPostIntl(
      Urls.nimboPath.nimbo4IntlProxy,
      proxyRequestOf(request),
      readLoginHeader(),
      request.wait,
      !request.quiet,
    ),
  /** The partner service. */
  partner: (request: CloudRequest) =>
    nimboPostIntl(
      Urls.nimboPath.partnerProxy,
      proxyRequestOf(request),
      readLoginHeader(),
      request.wait,
      !request.quiet,
    ),
  /** The route is a path on the cloud's base address. "{key}" in it is replaced by the login key. */
  direct: withoutProxy(nimboGet, nimboPost),
  directIntl: withoutProxy(nimboGetIntl, nimboPostIntl),
  /** Reads from services that need no login. Their address lacks the "/cx" of the cloud's base address. */
  open: ({ route, wait, quiet }: CloudRequest) =>
    commonGet(Urls.nimbo.replace(/\/cx(?=\/|$)/, ''), route, {}, wait, !quiet),
  /** The version 4 platform. */
  nimbo4: withoutProxy(nimbo4Get, nimbo4Post),
  /** Forms for the international platform. */
  nimbo4Intl: ({ route, data, wait, quiet }: CloudRequest) =>
    nimboPostIntl(route, data, readLoginHeader(), wait, !quiet, Urls.nimbo4Intl),
  /** The account integration of the version 4 platform. */
  nimbo4AI: withoutProxy(nimbo4AIGet, nimbo4AIPost),
  nimbo4AIIntl: ({ route, data = {}, wait, quiet }: CloudRequest) =>
    nimbo4AIPostIntl(route, data, readLoginHeader(), wait, !quiet),
};

/** Calls `listener` with the code of each refusal by the cloud, even if the caller handles it. */
export const onRefusal = (listener: (code: number) => void) => appEvents.addListener('cloudRefusal', listener);

const exchange = async <R>(request: CloudRequest<R>): Promise<Reply<R>> => {
  const reply = (await services[request.via ?? 'proxy'](request as CloudRequest)) as Reply<R>;
  if (typeof reply !== 'object' || !reply) throw new RequestError(I18n.t('common.noAccess'), 200, 'other', reply);
  if (reply.code) appEvents.emit('cloudRefusal', reply.code);
  return reply;
};

const hasField = (reply: object, path: string): boolean =>
  !!path.split('.').reduce<unknown>((value, name) => (value as Record<string, unknown> | undefined)?.[name], reply);

/** Sends a request and returns the cloud's answer unchanged. Throws if none comes, or only a text. */
export const send = async <R>(request: CloudRequest<R>): Promise<Reply<R>> => {
  const reply = await exchange(request);
  const mayBeIncomplete = reply.code === 0 && request.mayLack?.some((path) => !hasField(reply, path));
  return mayBeIncomplete ? exchange(request) : reply;
};

/** Sends a request. Throws with the cloud's message if the cloud refuses it. */
export const demand = async <R>(request: CloudRequest<R>): Promise<Reply<R>> => {
  const reply = await send(request);
  if (reply.code !== 0) throw new Refused(reply.msg, reply.code);
  return reply;
};

/** Returns the list of an answer. Throws if it is missing, because that doesn't mean that there is nothing. */
export const demandList = <T>(list: T[] | null | undefined): T[] => {
  if (!Array.isArray(list)) throw new Error(I18n.t('cloudCommon.noList'));
  return list;
};

/**
 * Returns the document of an answer, which may be empty. Throws if it is missing: callers must not overwrite what they
 * haven't read.
 */
export const demandDocument = <T extends object>(document: T | null | undefined): T => {
  if (!document) throw new Error(I18n.t('cloudCommon.noList'));
  return document;
};

/** Returns the result of a call whose request failed with this error. */
export const failed = (error: unknown): Pick<CloudResult, 'success' | 'code' | 'msg' | 'isUnanswered'> => ({
  success: false,
  msg: error instanceof Error ? error.message : String(error),
  ...(error instanceof Refused && { code: error.code }),
  ...((error as Partial<CloudResult>)?.isUnanswered && { isUnanswered: true }),
});

/** For `failure`: the operation's own text in place of the transport's. */
export const failText = (key: string) => ({ code: -1, msg: I18n.t(key) });

/**
 * Returns a function that sends the request. It never throws: if the request fails, `success` is false and `msg` gives
 * the reason. Without `fieldsOf`, the result is the cloud's answer with `success`. With it, the result has `success`,
 * `msg` and the fields that `fieldsOf` returns, which may include another `success`.
 */
export function cloudCall<A extends unknown[], Row, R = object>(
  requestFor: (...args: A) => CloudRequest<R> & Only<keyof CloudRequest, Row>,
): (...args: A) => Promise<CloudResult<R>>;
export function cloudCall<A extends unknown[], Row, R, F extends object>(
  requestFor: (...args: A) => CloudRequest<R> & Only<keyof CloudRequest, Row>,
  fieldsOf: (reply: Reply<R>) => F,
): (...args: A) => Promise<CloudResult<F>>;
/**
 * Returns a function that sends the cloud the request which `requestFor` builds. It returns the cloud's answer, or only
 * what `fieldsOf` takes from it, and adds `success` and `msg`. It never throws: if the request fails, `msg` gives the
 * reason, or the text that the request has for this case in `failure`.
 */
export function cloudCall<A extends unknown[], R>(
  requestFor: (...args: A) => CloudRequest<R>,
  fieldsOf?: (reply: Reply<R>) => object,
) {
  return async (...args: A) => {
    let failure: CloudRequest<R>['failure'];
    try {
      const request = requestFor(...args);
      failure = request.failure;
      const reply = await send(request);
      const success = reply.code === 0;
      const result = (fieldsOf ? { success, ...fieldsOf(reply) } : { ...reply, success }) as Reply & {
        success: boolean;
      };
      // `fieldsOf` may replace the code. Without any code, the cloud has sent something that is no answer.
      const code = result.code ?? reply.code;
      const isUnanswered = !result.success && code === undefined;
      return { ...result, msg: result.msg ?? reply.msg ?? '', ...(isUnanswered && { isUnanswered }) };
    } catch (error) {
      const result = failed(error);
      if (failure?.msg) console.log('cloud call failed:', result.msg);
      // A user who has to sign in again is told so, whatever the call's own text.
      return { ...result, ...failure, ...(isSignedOut(error) && { msg: result.msg }) };
    }
  };
}

/** For `fieldsOf`: moves all fields except `code` and `msg` into `data`. */
export const moveToData = <R>({ code, msg, ...data }: Reply<R>) => ({ code, msg, data });
