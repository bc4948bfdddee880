import { I18n } from '#/core/text/I18n';
import { type CloudRequest, type CloudResult, cloudCall, type Reply } from '#/services/cloud/cloudCall';
import type { Only } from '#/services/Only';

export const SWITCH_TIMEOUT_MS = 30000;

/** The text if the cloud isn't reached: its key, or a function that returns it. */
type Failure = string | (() => string);

type Call<A extends unknown[], R, Row = CloudRequest<R>> = (
  ...args: A
) => CloudRequest<R> & Only<keyof CloudRequest, Row>;

/** Adds the timeout and the text for a failure to a request. */
const withUsualFields =
  <A extends unknown[], R>(failure: Failure, row: (...args: A) => CloudRequest<R>) =>
  (...args: A): CloudRequest<R> => ({
    timeout: SWITCH_TIMEOUT_MS,
    failure: { code: -1, msg: typeof failure === 'string' ? I18n.t(failure) : failure() } as CloudRequest<R>['failure'],
    ...row(...args),
  });

/** Returns a call that reads. Its `data` is what `pick` takes from the reply. */
export const switchRead = <A extends unknown[], R, D, Row>(
  failure: Failure,
  row: Call<A, R, Row>,
  pick: (reply: Reply<R>) => D,
): ((...args: A) => Promise<CloudResult<{ data: D }>>) =>
  cloudCall(withUsualFields<A, R>(failure, row), (reply) => ({ code: reply.code, msg: reply.msg, data: pick(reply) }));

/** Returns a call that writes, without `data`. */
export const switchWrite = <A extends unknown[], Row>(failure: Failure, row: Call<A, object, Row>) =>
  cloudCall(withUsualFields(failure, row), ({ code, msg }) => ({ code, msg, data: null }));

/** For `pick`: the reply's own `data`. */
export const dataOf = <D>({ data }: Reply<{ data: D }>) => data;

/** For `pick`: the whole reply. */
export const whole = <R>(reply: Reply<R>) => reply;
