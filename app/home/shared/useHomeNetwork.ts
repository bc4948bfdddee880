import { useSelector } from 'react-redux';
import type { StoreState } from '#/core/store/types';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** Returns the home that the first tab shows. Renders again when it has been read again. */
export const useHomeNetwork = () => {
  useSelector(({ tamvelo }: StoreState) => tamvelo.homeCurNetReState);
  return useSelector(
    ({ tamvelo }: StoreState) => (tamvelo.homeCurrentNetwork ?? undefined) as NetworkRecord | undefined,
  );
};
