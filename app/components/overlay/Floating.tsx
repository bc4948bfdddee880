import { NavigationContext, NavigationRouteContext } from '@react-navigation/native';
import { type ReactNode, useCallback, useContext, useLayoutEffect, useRef, useSyncExternalStore } from 'react';
import { PartsInFront } from '#/core/inFront';
import { type OverlayEntry, type OverlayHandle, overlays } from '#/core/overlays';

type Props = {
  /** What the back button does instead of closing; true: handled. */
  onBack?: () => boolean;
  /** Stays visible when another screen covers its own. */
  overAll?: boolean;
  children: ReactNode;
};

/** Returns whether the surrounding screen is the one in front, without the delay of the hook for screens. */
const useIsInFrontNow = () => {
  const navigation = useContext(NavigationContext);
  const subscribe = useCallback(
    (listener: () => void) => {
      const stopListening = [navigation?.addListener('focus', listener), navigation?.addListener('blur', listener)];
      return () => {
        for (const stop of stopListening) stop?.();
      };
    },
    [navigation],
  );
  const read = () => navigation?.isFocused() ?? true;
  return useSyncExternalStore(subscribe, read, read);
};

/**
 * Draws its children above all screens while it is mounted. They use the navigation of their own screen, and are hidden
 * while another screen covers it, unless `overAll`.
 */
export function Floating({ onBack, overAll, children }: Props) {
  const navigation = useContext(NavigationContext);
  const route = useContext(NavigationRouteContext);
  const isInFront = useIsInFrontNow();
  const isVisible = isInFront || !!overAll;
  const handle = useRef<OverlayHandle>(undefined);
  useLayoutEffect(() => {
    if (!isVisible && !handle.current) return;
    const render = () => (
      <NavigationContext.Provider value={navigation}>
        <NavigationRouteContext.Provider value={route}>
          <PartsInFront isFocused={isInFront}>{children}</PartsInFront>
        </NavigationRouteContext.Provider>
      </NavigationContext.Provider>
    );
    const entry: OverlayEntry = { kind: 'element', render, onBack, isCovered: !isVisible };
    if (handle.current) handle.current.update(entry);
    else handle.current = overlays.show(entry);
  });
  useLayoutEffect(
    () => () => {
      handle.current?.close();
      handle.current = undefined;
    },
    [],
  );
  return null;
}
