import { I18n } from '#/core/text/I18n';
import { type CloudRequest, type CloudResult, cloudCall, type Reply } from '#/services/cloud/cloudCall';

export const SWITCH_TIMEOUT_MS = 30000;

/** The text if the cloud isn't reached: its key, or a function that returns it. */
type Failure = string | (() => string);

type Call<A extends unknown[], R> = (...args: A) => CloudRequest<R>;

const prepared =
  <A extends unknown[], R>(failure: Failure, row: Call<A, R>) =>
  (...args: A): CloudRequest<R> => ({
    timeout: SWITCH_TIMEOUT_MS,
    failure: { code: -1, msg: typeof failure === 'string' ? I18n.t(failure) : failure() } as CloudRequest<R>['failure'],
    ...row(...args),
  });

/** Returns a call that reads. Its `data` is what `pick` takes from the reply. */
export const switchRead = <A extends unknown[], R, D>(
  failure: Failure,
  row: Call<A, R>,
  pick: (reply: Reply<R>) => D,
): ((...args: A) => Promise<CloudResult<{ data: D }>>) =>
  cloudCall(prepared(failure, row), (reply) => ({ code: reply.code, msg: reply.msg, data: pick(reply) }));

/** Returns a call that writes, without `data`. */
export const switchWrite = <A extends unknown[]>(failure: Failure, row: Call<A, object>) =>
  cloudCall(prepared(failure, row), ({ code, msg }) => ({ code, msg, data: null }));

/** For `pick`: the reply's own `data`. */
export const itsData = <D>({ data }: Reply<{ data: D }>) => data;

/** For `pick`: the whole reply. */
export const whole = <R>(reply: Reply<R>) => reply;
