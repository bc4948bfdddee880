import type { ErrorHandler } from './types';

type Handler = (error: unknown, isFatal?: boolean) => void;
declare const ErrorUtils: { getGlobalHandler: () => Handler; setGlobalHandler: (handler: Handler) => void };

/** Errors of the script that nobody caught. */
export const onUncaughtError = (handle: ErrorHandler) => {
  const previous = ErrorUtils.getGlobalHandler();
  ErrorUtils.setGlobalHandler((error, isFatal) => handle(error, () => previous(error, isFatal)));
};
