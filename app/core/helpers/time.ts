/** Handed to a loop, which reads `stop` before each round and ends when it is set. */
export type StopFlag = { stop: boolean };

/** Whole seconds since the epoch, as device documents and scene records are stamped. */
export const getTimeStamp = (): number => Math.floor(Date.now() / 1000);

export const commonDelay = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** Calls `run` once the phone has drawn the current screen. Returns a function that cancels the call. */
export const afterDrawing = (run: () => void) => {
  const runWithoutFrame = () => {
    cancelAnimationFrame(frame);
    run();
  };
  // No frame comes while the application is out of sight.
  let timer = setTimeout(runWithoutFrame, 100);
  const frame = requestAnimationFrame(() => {
    clearTimeout(timer);
    timer = setTimeout(run);
  });
  return () => {
    cancelAnimationFrame(frame);
    clearTimeout(timer);
  };
};

/** Waits until the phone has drawn the current screen. */
export const waitForDrawing = (): Promise<void> => new Promise(afterDrawing);

/**
 * Returns the result of an operation, or throws an error with the message "Timeout" and the kind "timeout" if it takes
 * longer than `ms`. `stopFlag` is cleared at the start and set when the time runs out, so that a loop inside the
 * operation ends, too.
 */
export const withTimeout = async <T>(
  operation: PromiseLike<T>,
  ms = 12000,
  stopFlag: StopFlag = { stop: false },
): Promise<T> => {
  stopFlag.stop = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      console.log(`time limit of ${ms} ms reached`);
      stopFlag.stop = true;
      reject(Object.assign(new Error('Timeout'), { kind: 'timeout' as const }));
    }, ms);
  });
  try {
    return await Promise.race([operation, limit]);
  } finally {
    clearTimeout(timer);
  }
};

const MAX_TURN_MS = 16;

/** Calls `handle` for each of thousands of items, one after the other, without blocking the screens. */
export const forEachInTurns = async <T>(items: Iterable<T>, handle: (item: T) => unknown): Promise<void> => {
  let turnStartedAt = performance.now();
  for (const item of items) {
    await handle(item);
    if (performance.now() - turnStartedAt < MAX_TURN_MS) continue;
    await commonDelay(0);
    turnStartedAt = performance.now();
  }
};

/**
 * Returns a function that tells how many milliseconds have passed since. While the phone sleeps, only its clock goes on,
 * which somebody may set back.
 */
export const startStopwatch = () => {
  const [clockAtStart, startedAt] = [Date.now(), performance.now()];
  return () => Math.max(Date.now() - clockAtStart, performance.now() - startedAt);
};
