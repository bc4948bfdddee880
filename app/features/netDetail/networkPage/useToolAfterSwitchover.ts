import { useEffect, useRef } from 'react';
import { countPagePresses } from '#/components/kit/meantPress';
import { appEvents } from '#/core/events';
import { useIsInFront } from '#/core/inFront';

/**
 * Opens the tool for which the user has switched over to this way of managing, once the page is read. If he presses
 * something else on the page before that, or opens another one, the tool is forgotten. `forget`: called either way.
 */
export const useToolAfterSwitchover = (tool: string | undefined, isRead: boolean, forget: () => void) => {
  const isInFront = useIsInFront();
  const pressCountAtOpening = useRef(countPagePresses());
  // biome-ignore lint/correctness/useExhaustiveDependencies: `forget` is new each time
  useEffect(() => {
    if (!tool || (isInFront && !isRead)) return;
    forget();
    const isStillWaiting = isInFront && countPagePresses() === pressCountAtOpening.current;
    if (isStillWaiting) appEvents.emit('listenDoToolbox', { key: tool });
  }, [tool, isRead, isInFront]);
};
