import { useIsFocused } from '@react-navigation/native';
import { createContext, type ReactNode, type RefObject, useContext, useDeferredValue, useEffect, useRef } from 'react';

export const InFrontContext = createContext(true);

/** Whether data of a screen has changed while another screen covers it. */
export const CoveredNewsContext = createContext<RefObject<boolean>>({ current: false });

/** Tells the parts of a screen whether it is in front. */
export function InFrontProvider({ children }: { children: ReactNode }) {
  const isFocused = useIsFocused();
  // The screen that opens or comes back is drawn first: drawing all parts again may take long.
  const laterIsFocused = useDeferredValue(isFocused);
  const hasNews = useRef(false);
  useEffect(() => {
    if (!isFocused) hasNews.current = false;
  }, [isFocused]);
  // New data is drawn at once: a moment later it would move what the user is about to press.
  const isInFront = laterIsFocused || (isFocused && hasNews.current);
  return (
    <CoveredNewsContext.Provider value={hasNews}>
      <InFrontContext.Provider value={isInFront}>{children}</InFrontContext.Provider>
    </CoveredNewsContext.Provider>
  );
}

/** Returns whether no other screen covers this one. */
export const useIsInFront = (): boolean => useContext(InFrontContext);
