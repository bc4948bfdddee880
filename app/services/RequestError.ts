/**
 * `timeout`: no answer in time. `offline`: the connection failed. `session`: the login or password was refused. `busy`:
 * the device may accept the request later.
 */
type FailureKind = 'timeout' | 'offline' | 'session' | 'busy' | 'other';

/** The code of an answer that is empty or isn't JSON, as old models of devices give it. */
export const UNREADABLE_ANSWER = 501;

/** A failed request. Its message is a text for the user; `kind` and `code` tell the cause. */
export class RequestError extends Error {
  name = 'RequestError';
  constructor(
    message: string,
    /** 401 for a refused login or password, 501 for a reply without a readable body, else the HTTP status or 0. */
    readonly code: number,
    readonly kind: FailureKind = code === 401 ? 'session' : 'other',
    readonly origin?: unknown,
  ) {
    super(message);
  }

  /** Whether the request was sent but got no valid answer: it may have been carried out. */
  get isUnanswered(): boolean {
    const { kind, code, origin } = this;
    if (origin instanceof RequestError) return origin.isUnanswered;
    if (kind === 'timeout' || kind === 'offline') return true;
    // A login page or proxy answered, the answer was cut off, or the service broke down. Devices' own codes lie outside
    // these ranges.
    return kind === 'other' && ((code >= 200 && code < 400) || code === 408 || (code >= 500 && code < 600));
  }
}

/** Whether the cloud no longer accepts the user's login. */
export const isSignedOut = (error: unknown): boolean => error instanceof RequestError && error.kind === 'session';

/** Returns `isUnanswered` for results that report a failure by their `code`. */
export const unansweredMark = (error: unknown): { isUnanswered?: true } =>
  error instanceof RequestError && error.isUnanswered ? { isUnanswered: true } : {};
