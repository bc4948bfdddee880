import { useEffect, useRef, useState } from 'react';
import { useRead } from '#/core/useRead';

/** What a device or the cloud tells of something that takes its time: how far it is, and whatever else. */
export type Run = { isRunning: boolean; success?: boolean; msg?: string };

/**
 * A run lives in the device or the cloud. A screen that opens asks whether one is under way, and asks again every so many
 * milliseconds until it has ended. This following ends with the screen, the run does not.
 *
 * Gives what `useRead` gives: while an answer is missing, the last one stays and the next is asked for. To begin a run,
 * write with the same key: `useWrite(start, key)`. `onEnd` is for a run that ended while the screen was open, not for one
 * that was over before.
 */
export const useRun = <T extends Run>(
  key: readonly (string | number)[],
  ask: (signal: AbortSignal) => Promise<T>,
  every: number,
  onEnd?: (run: T) => void,
) => {
  const [isRunning, setRunning] = useState(false);
  const read = useRead(key, ask, isRunning ? every : undefined);
  const { data, isFetchedAfterMount } = read;
  const latest = useRef({ isRunning, onEnd });
  latest.current = { isRunning, onEnd };
  useEffect(() => {
    // What is remembered from an earlier visit may be long over.
    if (!data || !isFetchedAfterMount) return;
    setRunning(data.isRunning);
    if (latest.current.isRunning && !data.isRunning) latest.current.onEnd?.(data);
  }, [data, isFetchedAfterMount]);
  return read;
};
