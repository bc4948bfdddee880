import { useRef, useState } from 'react';

/** Whether the page that a web view loaded last is there. A web view ends every load, also one that it called failed. */
export const usePageLoad = () => {
  const [failed, setFailed] = useState(false);
  const broken = useRef(false);
  return {
    failed,
    fail: () => {
      broken.current = true;
      setFailed(true);
    },
    /** True: the page has come. */
    end: () => {
      const there = !broken.current;
      broken.current = false;
      if (there) setFailed(false);
      return there;
    },
    again: () => setFailed(false),
  };
};
