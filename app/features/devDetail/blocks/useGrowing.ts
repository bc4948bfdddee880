import { useEffect, useState } from 'react';

const STEP = 16;

/** How many of so many rows to draw now. The first come at once, the others frame by frame, so that nothing stops. */
export const useGrowing = (count: number) => {
  const [drawn, setDrawn] = useState(STEP);
  useEffect(() => {
    if (drawn >= count) return;
    const frame = requestAnimationFrame(() => setDrawn(drawn + STEP));
    return () => cancelAnimationFrame(frame);
  }, [drawn, count]);
  return Math.min(drawn, count);
};
