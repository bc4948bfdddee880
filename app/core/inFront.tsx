import { useIsFocused } from '@react-navigation/native';
import { createContext, type ReactNode, useContext, useDeferredValue } from 'react';

export const InFrontContext = createContext(true);

/** Tells the parts of a screen whether it is in front. */
export function InFrontProvider({ children }: { children: ReactNode }) {
  // The screen that opens or comes back is drawn first: a covered one may take long to draw again.
  const isInFront = useDeferredValue(useIsFocused());
  return <InFrontContext.Provider value={isInFront}>{children}</InFrontContext.Provider>;
}

/** Returns whether no other screen covers this one. */
export const useIsInFront = (): boolean => useContext(InFrontContext);
