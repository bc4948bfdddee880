import { useEffect, useState } from 'react';

const ROWS_PER_FRAME = 16;

/** Returns how many of `count` rows to draw now. Each frame adds some, so that the page doesn't freeze. */
export const useGrowing = (count: number) => {
  const [drawn, setDrawn] = useState(ROWS_PER_FRAME);
  useEffect(() => {
    if (drawn >= count) return;
    const frame = requestAnimationFrame(() => setDrawn(drawn + ROWS_PER_FRAME));
    return () => cancelAnimationFrame(frame);
  }, [drawn, count]);
  return Math.min(drawn, count);
};
