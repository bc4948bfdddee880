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
}
