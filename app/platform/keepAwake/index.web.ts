import type { KeepAwake } from './types';

export type * from './types';

export const keepAwake: KeepAwake = () => {
  if (typeof document === 'undefined') return () => {};
  let lock: Promise<WakeLockSentinel | undefined> | undefined;
  // The browser releases the lock whenever the page is hidden.
  const hold = () => {
    if (document.visibilityState !== 'visible') return;
    lock = navigator.wakeLock?.request('screen').catch((error) => {
      console.log('the screen may go off', `${error}`);
      return undefined;
    });
  };
  hold();
  document.addEventListener('visibilitychange', hold);
  return () => {
    document.removeEventListener('visibilitychange', hold);
    void lock?.then((sentinel) => sentinel?.release());
  };
};
