import { useEffect, useRef } from 'react';

/** Runs when the screen closes, however that comes about. */
export const useClosing = (onClosed: () => void) => {
  const latest = useRef(onClosed);
  latest.current = onClosed;
  useEffect(() => () => latest.current(), []);
};
