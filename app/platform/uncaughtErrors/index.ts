/*
 * Puts a handler in front of React Native's global one, which then runs only if the new handler
 * calls `goOn`.
 */
import type { ErrorHandler } from './types';

type Handler = (error: unknown, isFatal?: boolean) => void;
declare const ErrorUtils: { getGlobalHandler: () => Handler; setGlobalHandler: (handler: Handler) => void };

/** Handles uncaught errors of the script. */
export const onUncaughtError = (handle: ErrorHandler) => {
  const previous = ErrorUtils.getGlobalHandler();
  ErrorUtils.setGlobalHandler((error, isFatal) => handle(error, () => previous(error, isFatal)));
};
