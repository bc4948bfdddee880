import { useEffect, useState } from 'react';

/** Whole seconds that are left, counted by the clock: time also passes while the application sleeps. */
export const useCountdown = (seconds = 60) => {
  const [ends, setEnds] = useState(0);
  const [now, setNow] = useState(0);
  const left = Math.max(0, Math.ceil((ends - now) / 1000));
  const running = left > 0;
  useEffect(() => {
    if (!running) return;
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
