import { useEffect, useState } from 'react';

const READ_START_TIMEOUT_MS = 300;

/**
 * Shows the phone's refresh sign only after the user has pulled the page. An iPhone moves the page for it: during an
 * automatic refresh, the user would press another row.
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
