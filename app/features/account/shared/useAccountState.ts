import { useSelector } from 'react-redux';
import type { AppSlice, StoreState } from '#/core/store/types';

/** One field of the `app` slice. */
export const useAccountState = <K extends keyof AppSlice>(name: K): AppSlice[K] =>
  useSelector(({ app }: StoreState) => app[name]);
