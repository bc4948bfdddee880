import { useState } from 'react';
import type { StopFlag } from '#/core/helpers/time';
import { queryClient, useRead } from '#/core/useRead';

/**
 * Runs a search, which ends when its page closes. Each visit and each `refetch` searches again. If the user only looks
 * at another screen meanwhile, the result stays.
 */
export const useSearch = <T extends object>(
  searchKey: string[],
  search: (stopFlag: Readonly<StopFlag>) => Promise<T>,
) => {
  const [startedAt, setStartedAt] = useState(Date.now);
  const key = [...searchKey, startedAt];
  const { data, error, isFetching } = useRead(key, async (signal) => {
    const stopFlag = {
      get stop() {
        return signal.aborted;
      },
    };
    return queryClient.getQueryData<T>(key) ?? search(stopFlag);
  });
  return { data, error, isFetching, refetch: () => setStartedAt(Date.now()) };
};
