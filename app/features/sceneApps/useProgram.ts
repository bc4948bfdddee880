import { useIsFetching } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useRead } from '#/core/useRead';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { networkKey } from '#/model/readKeys';
import { closeCheckedScene } from '#/model/scene/closeCheckedScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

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
  const { data, error, isFetching, isFetchedAfterMount, refetch } = useRead([...key, gatewaySn], read);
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
