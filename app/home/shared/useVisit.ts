import { useRef } from 'react';
import { useIsInFront } from '#/core/inFront';

/**
 * Returns a number that stays the same while the screen is in front. What must not move before the user's eyes, such as
 * the order of a list, is settled anew when it changes.
 */
export const useVisit = (): number => {
  const isInFront = useIsInFront();
  const visit = useRef(0);
  // A screen that comes back is drawn once before it counts as in front: with what has been read meanwhile.
  if (!isInFront) visit.current += 1;
  return visit.current;
};
