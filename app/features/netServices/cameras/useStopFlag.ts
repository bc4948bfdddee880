import { useEffect, useState } from 'react';
import type { StopFlag } from '#/core/helpers/time';

/** Is set when the screen closes: then nobody waits for the cloud any more. */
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
