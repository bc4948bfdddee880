import { commonDelay } from '#/core/helpers/time';
import { reasonOf } from '#/core/reasonOf';
import { I18n } from '#/core/text/I18n';
import { sentences } from '#/core/text/phrases';
import { isCalledOff } from './Canceled';

/** The cloud or the device refused: nothing was done. */
export class Refused extends Error {
  readonly hasReason: boolean;
  constructor(
    message: string | undefined,
    /** The error code of the cloud or the device. */
    readonly code = -1,
    /** The session at the device has ended. With a new one it may accept. */
    readonly isSessionOver = false,
  ) {
    super(message || I18n.t('common.failed'));
    this.hasReason = !!message;
  }
}

/**
 * The request may have arrived, but no valid answer came: nobody knows whether it was carried out. The default message
 * says so.
 */
export class Unanswered extends Error {
  readonly isUnanswered = true;
  constructor(message = I18n.t('common.notSeenYet')) {
    super(message);
  }
}

/** The read before a write got no answer, so nothing was sent. */
export class NothingSent extends Error {}

/** For `catch` of the read before a write: throws `NothingSent` if no answer came, otherwise the error again. */
export const sayNothingSent = (error: unknown): never => {
  throw error instanceof Unanswered ? new NothingSent(error.message) : error;
};

/** Only a part of the change was made. The message says so. */
export class HalfMade extends Error {
  readonly isHalfMade = true;
  constructor(
    message: string,
    /** Why the rest wasn't made. */
    readonly origin?: unknown,
  ) {
    super(message);
  }
}

/**
 * For `catch` of a later step of a change. If an earlier one was made (`isBegun`), throws `HalfMade` with the reason,
 * otherwise the error again.
 */
export const sayHalfMade =
  (isBegun: boolean) =>
  (error: unknown): never => {
    if (!isBegun || error instanceof HalfMade) throw error;
    throw new HalfMade(sentences(I18n.t('components.halfway'), !isCalledOff(error) && reasonOf(error)), error);
  };

/** For `catch`: throws the error again. A refusal without a reason gets the text of `key`. */
export const orSay =
  (key: string) =>
  (error: unknown): never => {
    throw error instanceof Refused && !error.hasReason ? new Refused(I18n.t(key), error.code) : error;
  };

/** A failure as the cloud and devices report it, in a returned record or a thrown error. */
type Failure = { success?: boolean; code?: number; msg?: string; isUnanswered?: boolean; isSessionOver?: boolean };

const failureIn = (reply: unknown): Failure | undefined => {
  const { success, code } = (reply ?? {}) as Failure;
  const isFailed = success === undefined ? typeof code === 'number' && code !== 0 : !success;
  return isFailed ? (reply as Failure) : undefined;
};

/** The result of a request, without refusals. */
export type SuccessOf<T> = Exclude<T, { success: false }>;

/**
 * Returns the answer of a request. Throws `Refused` if it was refused, `Unanswered` if nobody knows whether it was
 * carried out, and any other error if it wasn't sent.
 */
export const ensureSuccess = async <T>(request: Promise<T>): Promise<SuccessOf<T>> => {
  const reply = await request.catch((error) => {
    throw error.isUnanswered ? new Unanswered(error.message) : error;
  });
  const failure = failureIn(reply);
  if (failure?.isUnanswered) throw new Unanswered(failure.msg);
  if (failure) throw new Refused(failure.msg, failure.code, failure.isSessionOver);
  return reply as SuccessOf<T>;
};

const RETRY_DELAY_MS = 1500;

/** Asks again after a refusal, because a busy cloud or device refuses, too. Throws the second refusal. */
export const askTwice = async <T>(request: () => Promise<T>): Promise<T> => {
  try {
    return await request();
  } catch (error) {
    if (!(error instanceof Refused)) throw error;
    await commonDelay(RETRY_DELAY_MS);
    return request();
  }
};

/** Asks for what not every network or device has. Returns undefined if it is refused twice. */
export const unlessRefused = <T>(request: () => Promise<T>): Promise<T | undefined> =>
  askTwice(request).catch((error) => {
    if (!(error instanceof Refused)) throw error;
    console.log('there is nothing:', error.message);
    return undefined;
  });
