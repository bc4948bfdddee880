import { useState } from 'react';
import type { StopFlag } from '#/core/helpers/time';
import { queryClient, useRead } from '#/core/useRead';

/**
 * Runs a search when its page opens, and again at each `refetch`. The search ends when the page closes. Its result
 * stays while the user looks at another screen.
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
    // `useRead` reads again when the user comes back to the page. That must not repeat the search.
    return queryClient.getQueryData<T>(key) ?? search(stopFlag);
  });
  return { data, error, isFetching, refetch: () => setStartedAt(Date.now()) };
};
