import { useEffect, useState } from 'react';

const ROWS_PER_FRAME = 8;

/** Returns how many of `count` rows to draw now. Each frame adds some, so that the page doesn't freeze. */
export const useGrowing = (count: number) => {
  const [drawnCount, setDrawnCount] = useState(ROWS_PER_FRAME);
  useEffect(() => {
    if (drawnCount >= count) return;
    const frame = requestAnimationFrame(() => setDrawnCount(drawnCount + ROWS_PER_FRAME));
    return () => cancelAnimationFrame(frame);
  }, [drawnCount, count]);
  return Math.min(drawnCount, count);
};
