import { useIsFetching } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryClient, useRead } from '#/core/useRead';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { networkKey } from '#/model/readKeys';
import { closeCheckedScene } from '#/model/scene/closeCheckedScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The keys of the programmes that are being ended. All reads of a programme's card have keys that begin with its key. */
const endingKeys = new Set<readonly string[]>();

/**
 * Runs `endProgram`, which ends a programme. Until it is done, the programme's card keeps what it shows: half of it may
 * be gone already, and the card would close before a page shows how the devices apply the change.
 */
export const whileCardStays = async <Result>(
  key: readonly string[],
  endProgram: () => Promise<Result>,
): Promise<Result> => {
  endingKeys.add(key);
  try {
    return await endProgram();
  } finally {
    endingKeys.delete(key);
  }
};

const isEnding = (queryKey: readonly unknown[]) =>
  [...endingKeys].some((key) => key.every((part, index) => part === queryKey[index]));

/**
 * Reads the settings of a programme, such as television, for its card on the network's page. Closes the card if
 * `isInUse` says that the programme has been ended.
 */
export const useProgram = <T extends object>(
  network: NetworkRecord,
  key: readonly string[],
  { read, isInUse }: { read: () => Promise<T>; isInUse: (data: T) => boolean },
) => {
  const gatewaySn = gatewaySnOf(network);
  const queryKey = [...key, gatewaySn];
  const query = useRead(queryKey, async () => {
    const shownData = isEnding(queryKey) ? queryClient.getQueryData<T>(queryKey) : undefined;
    return shownData ?? read();
  });
  const { data, error, isFetching, isFetchedAfterMount, refetch } = query;
  // The page is still finding out which gateway the network has.
  const isGatewayUnknown = useIsFetching({ queryKey: networkKey(network) }) > 0 && !gatewaySn;
  const isUnused = !!data && !isInUse(data);
  // Data from an earlier visit doesn't count: the programme may have been set up since.
  const isOver = isUnused && isFetchedAfterMount && !isFetching && !error && !isGatewayUnknown;
  useEffect(() => {
    if (isOver) closeCheckedScene();
  }, [isOver]);
  if (isGatewayUnknown) return { data: undefined, error: undefined, isFetching, refetch };
  return { data: isUnused ? undefined : data, error, isFetching, refetch };
};
