import { useEffect, useRef, useState } from 'react';
import { startStopwatch } from './helpers/time';

/** Counts down whole seconds after `start` is called, and calls `onEnd` at the end. */
export const useCountdown = (seconds = 60, onEnd?: () => void) => {
  const [secondsLeft, setSecondsLeft] = useState(0);
  const readSecondsLeft = useRef((): number => 0);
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
    const timer = setInterval(() => setSecondsLeft(readSecondsLeft.current()), 1000);
    return () => clearInterval(timer);
  }, [isRunning]);
  return {
    secondsLeft,
    start: () => {
      const passedMs = startStopwatch();
      readSecondsLeft.current = () => Math.max(0, Math.ceil(seconds - passedMs() / 1000));
      setSecondsLeft(seconds);
    },
  };
};
