import { useState } from 'react';
import type { StopFlag } from '#/core/helpers/time';
import { queryClient, useRead } from '#/core/useRead';

/**
 * A search that ends with its page. Each visit asks anew, and so does each further try (`again`); but who only looked at
 * another screen finds what he left.
 */
export const useSearch = <T extends object>(what: string[], search: (stopFlag: Readonly<StopFlag>) => Promise<T>) => {
  const [run, setRun] = useState(Date.now);
  const key = [...what, run];
  const { data, error, isFetching } = useRead(key, async (signal) => {
    const stopFlag = {
      get stop() {
        return signal.aborted;
      },
    };
    return queryClient.getQueryData<T>(key) ?? search(stopFlag);
  });
  return { data, error, isFetching, refetch: () => setRun(Date.now()) };
};
