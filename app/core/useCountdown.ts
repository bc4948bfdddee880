import { useEffect, useRef, useState } from 'react';

/**
 * Counts down whole seconds after `start` is called, and calls `onEnd` at the end. Goes by the clock, since time also
 * passes while the application sleeps.
 */
export const useCountdown = (seconds = 60, onEnd?: () => void) => {
  const [endsAt, setEndsAt] = useState(0);
  const [now, setNow] = useState(0);
  const secondsLeft = Math.max(0, Math.ceil((endsAt - now) / 1000));
  const isRunning = secondsLeft > 0;
  const latest = useRef({ onEnd, wasRunning: false });
  latest.current.onEnd = onEnd;
  useEffect(() => {
    if (!isRunning) {
      if (latest.current.wasRunning) latest.current.onEnd?.();
      latest.current.wasRunning = false;
      return;
    }
    latest.current.wasRunning = true;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [isRunning]);
  return {
    secondsLeft,
    start: () => {
      const startedAt = Date.now();
      setNow(startedAt);
      setEndsAt(startedAt + seconds * 1000);
    },
  };
};
