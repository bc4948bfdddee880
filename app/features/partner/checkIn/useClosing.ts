import { useEffect, useRef } from 'react';

/** Calls `onClosed` when the screen closes, for whatever reason. */
export const useClosing = (onClosed: () => void) => {
  const latest = useRef(onClosed);
  latest.current = onClosed;
  useEffect(() => () => latest.current(), []);
};
