import { useEffect, useState } from 'react';

const ROWS_PER_FRAME = 16;

/** How many of so many rows to draw now. The first come at once, the others frame by frame, so that nothing stops. */
export const useGrowing = (count: number) => {
  const [drawn, setDrawn] = useState(ROWS_PER_FRAME);
  useEffect(() => {
    if (drawn >= count) return;
    const frame = requestAnimationFrame(() => setDrawn(drawn + ROWS_PER_FRAME));
    return () => cancelAnimationFrame(frame);
  }, [drawn, count]);
  return Math.min(drawn, count);
};
