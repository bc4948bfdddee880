import type { ErrorHandler } from './types';

/** The browser itself writes the error to its console. */
export const onUncaughtError = (handle: ErrorHandler) => {
  globalThis.addEventListener?.('error', ({ error }) => {
    if (error) handle(error, () => {});
  });
};
