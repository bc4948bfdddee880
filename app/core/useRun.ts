import { useEffect, useRef, useState } from 'react';
import { useIsInFront } from '#/core/inFront';
import { useRead } from '#/core/useRead';

/** What a device or the cloud reports of a long run, such as its progress. */
export type Run = { isRunning: boolean; success?: boolean; msg?: string };

/**
 * Follows something that takes a while in a device or the cloud, such as an upgrade ("run"). A screen that opens asks
 * whether one is under way, and asks again every `intervalMs` until it has ended. The run itself continues if the
 * screen closes.
 *
 * Returns what `useRead` returns; if an answer is missing, the last one stays. To begin a run, write with the same key:
 * `useWrite(start, key)`. `onEnd` is called only for a run that ends while the screen is open.
 */
export const useRun = <T extends Run>(
  key: readonly (string | number)[],
  readRun: (signal: AbortSignal) => Promise<T>,
  intervalMs: number,
  onEnd?: (run: T) => void,
) => {
  const [isRunning, setRunning] = useState(false);
  const query = useRead(key, readRun, isRunning ? intervalMs : undefined);
  const { data, isFetchedAfterMount } = query;
  const latest = useRef({ isRunning, onEnd });
  latest.current = { isRunning, onEnd };
  // `onEnd` may open a screen, so it waits until the user returns.
  const isInFront = useIsInFront();
  useEffect(() => {
    // Data that is kept from an earlier visit may be old.
    if (!data || !isFetchedAfterMount || !isInFront) return;
    setRunning(data.isRunning);
    if (latest.current.isRunning && !data.isRunning) latest.current.onEnd?.(data);
  }, [data, isFetchedAfterMount, isInFront]);
  return query;
};
