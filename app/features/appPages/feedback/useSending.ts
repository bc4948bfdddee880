import { useState } from 'react';
import { useSelector } from 'react-redux';
import type { StoreState } from '#/core/store/types';

/**
 * Returns whether the feedback is being sent. Other tasks set the store's flag, too, so call `noteStart` once it has
 * been handed over.
 */
export const useSending = () => {
  const isFetching = useSelector(({ app }: StoreState) => !!app.fetching);
  const [isBegun, setBegun] = useState(false);
  if (isBegun && !isFetching) setBegun(false);
  return { isSending: isBegun && isFetching, noteStart: () => setBegun(true) };
};
