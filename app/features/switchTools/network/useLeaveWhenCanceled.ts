import { useEffect } from 'react';
import { Canceled } from '#/core/changes/Canceled';
import { back } from '#/core/navigation';

/** Who doesn't know the password of a switch goes back. Opened again, the screen asks anew. */
export const useLeaveWhenCanceled = (read: { error: unknown; isFetching: boolean }, route: { key: string }) => {
  const isCanceled = !read.isFetching && read.error instanceof Canceled;
  useEffect(() => {
    if (isCanceled) back(route);
  }, [isCanceled, route]);
};
