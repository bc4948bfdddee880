import { useEffect, useState } from 'react';

const READ_START_TIMEOUT_MS = 300;

/**
 * The phone's sign above a page that was pulled. What is read again by itself shows none: an iPhone moves the page for it, and
 * the finger would lie on another row.
 */
export const usePull = (isReading: boolean | null = false, onRefresh?: (() => void) | null) => {
  const [isPulled, setPulled] = useState(false);
  useEffect(() => {
    if (!isPulled || isReading) return;
    const end = setTimeout(() => setPulled(false), READ_START_TIMEOUT_MS);
    return () => clearTimeout(end);
  }, [isPulled, isReading]);
  const pull = () => {
    setPulled(true);
    onRefresh?.();
  };
  return { refreshing: isPulled, onRefresh: onRefresh ? pull : undefined };
};
