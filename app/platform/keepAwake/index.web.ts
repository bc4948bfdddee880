import type { KeepAwake } from './types';

export type * from './types';

/**
 * Keeps the screen on, also after the user has left the browser's page and come back. Returns a function that ends
 * this.
 */
export const keepAwake: KeepAwake = () => {
  if (typeof document === 'undefined') return () => {};
  let lock: Promise<WakeLockSentinel | undefined> | undefined;
  // The browser releases the lock whenever the page is hidden.
  const requestLock = () => {
    if (document.visibilityState !== 'visible') return;
    lock = navigator.wakeLock?.request('screen').catch((error) => {
      console.log('the screen may go off', `${error}`);
      return undefined;
    });
  };
  requestLock();
  document.addEventListener('visibilitychange', requestLock);
  return () => {
    document.removeEventListener('visibilitychange', requestLock);
    void lock?.then((sentinel) => sentinel?.release());
  };
};
