import { useIsFetching } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useRead } from '#/core/useRead';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { networkKey } from '#/model/readKeys';
import { closeCheckedScene } from '#/model/scene/closeCheckedScene';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Reads the programme on the network's page. If nothing is left of it, closes its card. */
export const useProgram = <T extends object>(
  network: NetworkRecord,
  key: readonly string[],
  read: () => Promise<T>,
  isInUse: (data: T) => boolean,
) => {
  const gateway = gatewaySnOf(network);
  const query = useRead([...key, gateway], read);
  const { data, error, isFetching, isFetchedAfterMount, refetch } = query;
  // The page is still finding out which gateway the network has.
  const isEarly = useIsFetching({ queryKey: networkKey(network) }) > 0 && !gateway;
  const isEmpty = !!data && !isInUse(data);
  // Data from an earlier visit doesn't count: the programme may have been set up since.
  const isOver = isEmpty && isFetchedAfterMount && !isFetching && !error && !isEarly;
  useEffect(() => {
    if (isOver) closeCheckedScene();
  }, [isOver]);
  return isEarly
    ? { data: undefined, error: undefined, isFetching, refetch }
    : { data: isEmpty ? undefined : data, error, isFetching, refetch };
};
