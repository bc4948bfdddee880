import { useRef, useState } from 'react';

/**
 * Returns whether a web view's last load has failed, and the functions that the view has to call. Web views report the
 * end of every load, also after a failure.
 */
export const usePageLoad = () => {
  const [hasFailed, setFailed] = useState(false);
  const isFailing = useRef(false);
  return {
    hasFailed,
    noteFailure: () => {
      isFailing.current = true;
      setFailed(true);
    },
    /** Call it at the end of each load. Returns true if the page has loaded. */
    noteEnd: () => {
      const hasLoaded = !isFailing.current;
      isFailing.current = false;
      if (hasLoaded) setFailed(false);
      return hasLoaded;
    },
    /** Call it before the page is loaded again. */
    forgetFailure: () => setFailed(false),
  };
};
