import type { ErrorHandler } from './types';

/** The browser has written the error to its console by itself. */
export const onUncaughtError = (handle: ErrorHandler) => {
  globalThis.addEventListener?.('error', ({ error }) => {
    if (error) handle(error, () => {});
  });
};
