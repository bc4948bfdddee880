import { commonDelay } from '#/core/helpers/time';
import { I18n } from '#/core/text/I18n';

/** The other side said no: nothing was done. */
export class Refused extends Error {
  readonly hasReason: boolean;
  constructor(
    message: string | undefined,
    /** Its own number for the reason. */
    readonly code = -1,
    /** A device whose session is over; with a new one it may agree. */
    readonly isSessionOver = false,
  ) {
    super(message || I18n.t('common.failed'));
    this.hasReason = !!message;
  }
}

/** It went out, and no proper answer came: it may have been done. Without other words it says that nobody can see it yet. */
export class Unanswered extends Error {
  readonly isUnanswered = true;
  constructor(message = I18n.t('common.notSeenYet')) {
    super(message);
  }
}

/** The read before a write got no answer, so nothing was sent. */
export class NothingSent extends Error {}

/** A part of it is made, and its words say which. */
export class HalfMade extends Error {
  readonly isHalfMade = true;
}

/** For `catch`: a refusal without a reason says at least what was refused, in the words of `key`. */
export const orSay =
  (key: string) =>
  (error: unknown): never => {
    throw error instanceof Refused && !error.hasReason ? new Refused(I18n.t(key), error.code) : error;
  };

/** How cloud and devices say that something failed: in a record that they give, or in an error that they throw. */
type Failure = { success?: boolean; code?: number; msg?: string; isUnanswered?: boolean; isSessionOver?: boolean };

const failureIn = (reply: unknown): Failure | undefined => {
  const { success, code } = (reply ?? {}) as Failure;
  const isFailed = success === undefined ? typeof code === 'number' && code !== 0 : !success;
  return isFailed ? (reply as Failure) : undefined;
};

/** What a request gives, without its refusals. */
export type Accepted<T> = Exclude<T, { success: false }>;

/**
 * What one request gives when the other side agrees. Fails with `Refused` when it says no, with `Unanswered` when nobody knows
 * what became of it, and else with what kept it from going out.
 */
export const ensureSuccess = async <T>(request: Promise<T>): Promise<Accepted<T>> => {
  const reply = await request.catch((error) => {
    throw error.isUnanswered ? new Unanswered(error.message) : error;
  });
  const failure = failureIn(reply);
  if (failure?.isUnanswered) throw new Unanswered(failure.msg);
  if (failure) throw new Refused(failure.msg, failure.code, failure.isSessionOver);
  return reply as Accepted<T>;
};

const RETRY_DELAY_MS = 1500;

/** Asks again if it is refused: whoever is busy refuses, too. Throws the second refusal. */
export const askTwice = async <T>(ask: () => Promise<T>): Promise<T> => {
  try {
    return await ask();
  } catch (error) {
    if (!(error instanceof Refused)) throw error;
    await commonDelay(RETRY_DELAY_MS);
    return ask();
  }
};

/** Asks for what not every network or device has. Returns undefined if it is refused twice. */
export const unlessRefused = <T>(ask: () => Promise<T>): Promise<T | undefined> =>
  askTwice(ask).catch((error) => {
    if (!(error instanceof Refused)) throw error;
    console.log('there is nothing:', error.message);
    return undefined;
  });
