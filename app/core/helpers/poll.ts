import { commonDelay, type StopFlag } from '#/core/helpers/time';

type Pace = {
  /** Milliseconds between two reads. */
  every: number;
  /** At most this many reads. */
  tries?: number;
  /** The moment, in milliseconds since the epoch, after which no further read begins. */
  until?: number;
  /** Set by a screen that closes, or by a time limit around the wait. */
  stopFlag?: StopFlag;
};

/** Reads until `isDone` accepts an answer. Returns undefined if the tries or the time ran out or the flag was set. */
export const poll = async <T>(
  read: () => Promise<T>,
  isDone: (answer: T) => boolean,
  { every, tries = Number.POSITIVE_INFINITY, until = Number.POSITIVE_INFINITY, stopFlag }: Pace,
): Promise<T | undefined> => {
  // Somebody may set the phone's clock back meanwhile.
  const triesInTime = Math.floor((until - Date.now()) / every) + 1;
  for (let count = 1; count <= tries && !stopFlag?.stop; count++) {
    const answer = await read();
    if (isDone(answer)) return answer;
    if (count === tries || count >= triesInTime || Date.now() + every > until) return undefined;
    await commonDelay(every);
  }
  return undefined;
};
