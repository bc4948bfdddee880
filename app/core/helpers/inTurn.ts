const queues = new Map<string, Promise<unknown>>();

/** Runs the work after all earlier work on the same key. */
export const inTurn = <T>(key: string, work: () => Promise<T>): Promise<T> => {
  const turn = (queues.get(key) ?? Promise.resolve()).then(work).finally(() => {
    if (queues.get(key) === settled) queues.delete(key);
  });
  const settled = turn.catch(() => {});
  queues.set(key, settled);
  return turn;
};

/** Whether work on that key would have to wait. */
export const isTaken = (key: string): boolean => queues.has(key);
