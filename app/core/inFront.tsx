import { useIsFocused } from '@react-navigation/native';
import { createContext, type ReactNode, useContext, useDeferredValue, useLayoutEffect, useState } from 'react';

const InFrontContext = createContext(true);

/**
 * The parts of a covered screen whose data has changed meanwhile. Each is a function that draws the part again.
 */
export const CoveredNewsContext = createContext(new Set<() => void>());

/** Tells the parts of something that a screen shows, such as a sheet, whether the screen is in front. */
export function PartsInFront({ isFocused, children }: { isFocused: boolean; children: ReactNode }) {
  // The screen that opens or comes back is drawn first: drawing all parts again may take long.
  const isInFront = useDeferredValue(isFocused);
  const [news] = useState(() => new Set<() => void>());
  // New data is drawn at once: a moment later it would move what the user is about to press.
  useLayoutEffect(() => {
    if (isFocused) for (const drawPart of news) drawPart();
    news.clear();
  }, [isFocused, news]);
  return (
    <CoveredNewsContext.Provider value={news}>
      <InFrontContext.Provider value={isInFront}>{children}</InFrontContext.Provider>
    </CoveredNewsContext.Provider>
  );
}

/** Tells the parts of a screen whether it is in front. */
export const InFrontProvider = ({ children }: { children: ReactNode }) => (
  <PartsInFront isFocused={useIsFocused()}>{children}</PartsInFront>
);

/** Returns whether no other screen covers this one. */
export const useIsInFront = (): boolean => useContext(InFrontContext);
