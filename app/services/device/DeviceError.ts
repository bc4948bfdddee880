import { Refused } from '#/core/changes/ensureSuccess';
import { RequestError } from '#/services/RequestError';

/** A failed device operation, in words for the user. Its `code` is 401 when the session has ended. */
export class DeviceError extends RequestError {
  readonly isOfDevice = true;
}

/** Returns the failure with another message. Code and kind stay, and `origin` is the original failure. */
export const withMessage = (message: string, cause: unknown): DeviceError => {
  const { code, kind } = cause instanceof RequestError ? cause : { code: -1, kind: undefined };
  return new DeviceError(message, code, kind, cause);
};

/** Whether the device itself refused, in contrast to no valid answer. */
export const isRefusal = (error: unknown): error is Error & { code: number; kind?: string } =>
  error instanceof Refused || (error instanceof DeviceError && !error.origin);

/** Whether the device would refuse again, in contrast to a busy device. */
export const isFinal = (error: unknown) => isRefusal(error) && error.kind !== 'busy';

/** Whether a failure, thrown or given as a record, says that the device no longer knows the session. */
export const hasSessionEnded = (failure: unknown): boolean => {
  const { code, isSessionOver } = (failure ?? {}) as { code?: number; isSessionOver?: boolean };
  return code === 401 || !!isSessionOver;
};

export const errorMessage = (failure: unknown): string =>
  failure instanceof Error ? failure.message : String(failure);

/** The failure as it stands inside other texts: "Error: " and its message. */
export const textOf = (failure: unknown): string =>
  failure instanceof RequestError ? `Error: ${failure.message}` : String(failure);

/** For a command's `failure`: `code` is 401 if the session has ended, otherwise 1005. */
export const toNumberedFailure = (error: unknown) =>
  hasSessionEnded(error) ? { code: 401 } : { code: 1005, msg: textOf(error) };
