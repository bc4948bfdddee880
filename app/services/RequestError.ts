/**
 * `timeout`: nobody answered in time. `offline`: no answer at all. `session`: the login or password was refused. `busy`: a
 * device that may answer later.
 */
type FailureKind = 'timeout' | 'offline' | 'session' | 'busy' | 'other';

/** A failed exchange. Its message is a text for the user; what kind of failure it is, `kind` and `code` say. */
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

  /** It went out, and no proper answer came: it may have been done. */
  get isUnanswered(): boolean {
    const { kind, code, origin } = this;
    if (origin instanceof RequestError) return origin.isUnanswered;
    if (kind === 'timeout' || kind === 'offline') return true;
    // A page of somebody in between, half an answer, or a service that broke down over it. Devices have codes of their own
    // beyond those.
    return kind === 'other' && ((code >= 200 && code < 400) || code === 408 || (code >= 500 && code < 600));
  }
}

/** Whether the cloud no longer knows who asked. */
export const isSignedOut = (error: unknown): boolean => error instanceof RequestError && error.kind === 'session';

/** For records that tell of a failure by their `code`: whether no proper answer came. */
export const silenceOf = (error: unknown): { isUnanswered?: true } =>
  error instanceof RequestError && error.isUnanswered ? { isUnanswered: true } : {};
