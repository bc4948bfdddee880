import { addAppStateListener } from '#/platform/phone';

const MIN_DELAY_MS = 5000;
const MAX_DELAY_MS = 60000;

/**
 * For work that the phone may refuse for a while, such as before it is unlocked for the first time. Returns a function
 * to call when something is left to do: it repeats `work` at growing intervals, and when the application comes to the
 * front, until `isDone` returns true.
 */
export const untilDone = (work: () => Promise<unknown>, isDone: () => boolean) => {
  let isRepeating = false;
  return (): void => {
    if (isRepeating) return;
    isRepeating = true;
    let delay = MIN_DELAY_MS;
    let isWorking = false;
    const attempt = async () => {
      if (isWorking) return;
      isWorking = true;
      clearTimeout(timer);
      if (!isDone()) await work().catch((error) => console.log('tried in vain:', error));
      isWorking = false;
      if (isDone()) {
        isRepeating = false;
        listener.remove();
      } else {
        delay = Math.min(delay * 2, MAX_DELAY_MS);
        timer = setTimeout(attempt, delay);
      }
    };
    const listener = addAppStateListener((state) => {
      if (state === 'active') void attempt();
    });
    let timer = setTimeout(attempt, delay);
  };
};
