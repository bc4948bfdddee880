import { useEffect, useState } from 'react';
import type { StopFlag } from '#/core/helpers/time';

/** Returns a flag that ends the waiting for the cloud when the screen closes. */
export const useStopFlag = (): StopFlag => {
  const [flag] = useState<StopFlag>(() => ({ stop: false }));
  useEffect(() => {
    flag.stop = false;
    return () => {
      flag.stop = true;
    };
  }, [flag]);
  return flag;
};
