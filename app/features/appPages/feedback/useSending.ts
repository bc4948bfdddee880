import { useState } from 'react';
import { useSelector } from 'react-redux';
import type { StoreState } from '#/core/store/types';

/** Whether the feedback is on its way, once it was handed over. Others set the store's flag, too, each for its own work. */
export const useSending = () => {
  const isFetching = useSelector(({ app }: StoreState) => !!app.fetching);
  const [isBegun, setBegun] = useState(false);
  if (isBegun && !isFetching) setBegun(false);
  return { isSending: isBegun && isFetching, begin: () => setBegun(true) };
};
