import { useEffect } from 'react';
import { Canceled } from '#/components/switch/loginSwitch';
import { back } from '#/core/navigation';

/** Who doesn't know the password of a switch goes back. */
export const useLeaveWhenCanceled = (error: unknown, route: { key: string }) =>
  useEffect(() => {
    if (error instanceof Canceled) back(route);
  }, [error, route]);
