import { useIsFocused } from '@react-navigation/native';
import { createContext, type ReactNode, useContext, useDeferredValue, useEffect, useRef } from 'react';

const InFrontContext = createContext(true);

/**
 * Tells `children`, such as the parts of a sheet, whether their screen is in front. They learn it a moment later: the
 * screen that opens or comes back is drawn first, since drawing all parts again may take long. If the user comes back
 * within that moment, they never learn that they were covered, and don't read again: their data is new.
 */
export const PartsInFront = ({ isFocused, children }: { isFocused: boolean; children: ReactNode }) => (
  <InFrontContext.Provider value={useDeferredValue(isFocused)}>{children}</InFrontContext.Provider>
);

/** Tells the parts of a screen whether it is in front. */
export const InFrontProvider = ({ children }: { children: ReactNode }) => (
  <PartsInFront isFocused={useIsFocused()}>{children}</PartsInFront>
);

/** Returns whether no other screen covers this one. */
export const useIsInFront = (): boolean => useContext(InFrontContext);

/**
 * Runs `work` as soon as `isDue` is true and no other screen covers this one. For what opens or closes a screen because
 * of data that was read: while the screen is covered, that would hit the one above.
 */
export const useWhenInFront = (isDue: boolean, work: () => void): void => {
  const latestWork = useRef(work);
  latestWork.current = work;
  const mayRun = useIsInFront() && isDue;
  useEffect(() => {
    if (mayRun) latestWork.current();
  }, [mayRun]);
};
