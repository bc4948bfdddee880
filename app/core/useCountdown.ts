import { useEffect, useRef, useState } from 'react';

/** Counts down whole seconds by the clock, since time also passes while the application sleeps. */
export const useCountdown = (seconds = 60, onEnd?: () => void) => {
  const [ends, setEnds] = useState(0);
  const [now, setNow] = useState(0);
  const left = Math.max(0, Math.ceil((ends - now) / 1000));
  const running = left > 0;
  const latest = useRef({ onEnd, wasRunning: false });
  latest.current.onEnd = onEnd;
  useEffect(() => {
    if (!running) {
      if (latest.current.wasRunning) latest.current.onEnd?.();
      latest.current.wasRunning = false;
      return;
    }
    latest.current.wasRunning = true;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [running]);
  return {
    left,
    start: () => {
      const begin = Date.now();
      setNow(begin);
      setEnds(begin + seconds * 1000);
    },
  };
};
