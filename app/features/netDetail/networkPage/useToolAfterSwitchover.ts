import { useEffect } from 'react';
import { appEvents } from '#/core/events';
import { useIsInFront } from '#/core/inFront';

/**
 * Opens the tool for which the user has switched over to this way of managing, once the page is read. If he opens another
 * page before that, the tool is forgotten. `forget`: called either way.
 */
export const useToolAfterSwitchover = (tool: string | undefined, isRead: boolean, forget: () => void) => {
  const isInFront = useIsInFront();
  // biome-ignore lint/correctness/useExhaustiveDependencies: `forget` is new each time
  useEffect(() => {
    if (!tool || (isInFront && !isRead)) return;
    forget();
    if (isInFront) appEvents.emit('listenDoToolbox', { key: tool });
  }, [tool, isRead, isInFront]);
};
