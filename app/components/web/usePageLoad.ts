import { useRef, useState } from 'react';

/** Tells whether a web view's last load has failed. Web views report the end of every load, also after a failure. */
export const usePageLoad = () => {
  const [failed, setFailed] = useState(false);
  const broken = useRef(false);
  return {
    failed,
    fail: () => {
      broken.current = true;
      setFailed(true);
    },
    /** Returns true if the page has loaded. */
    end: () => {
      const there = !broken.current;
      broken.current = false;
      if (there) setFailed(false);
      return there;
    },
    again: () => setFailed(false),
  };
};
