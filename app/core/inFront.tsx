import { useIsFocused } from '@react-navigation/native';
import {
  createContext,
  type ReactNode,
  startTransition,
  useContext,
  useDeferredValue,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';

const InFrontContext = createContext(true);

/** The parts of a covered screen whose data has changed meanwhile. Each is a function that draws the part again. */
export const CoveredNewsContext = createContext(new Set<() => void>());

/**
 * Returns whether the screen is in front, a little late: the screen that opens or comes back is drawn first, since
 * drawing all parts again may take long. Even if the user returns before that, it says once that the screen was
 * covered.
 */
const useLaterFocus = (isFocused: boolean): boolean => {
  const laterIsFocused = useDeferredValue(isFocused);
  /** The screen was covered, but its parts haven't been told yet. */
  const isUntold = useRef(false);
  const [isTellingLate, setTellingLate] = useState(false);
  useEffect(() => {
    if (!isFocused) isUntold.current = true;
    else if (isUntold.current) startTransition(() => setTellingLate(true));
  }, [isFocused]);
  const isInFront = laterIsFocused && !isTellingLate;
  useEffect(() => {
    if (!isInFront) isUntold.current = false;
  }, [isInFront]);
  useEffect(() => {
    if (isTellingLate) startTransition(() => setTellingLate(false));
  }, [isTellingLate]);
  return isInFront;
};

/** Tells the parts of something that a screen shows, such as a sheet, whether the screen is in front. */
export function PartsInFront({ isFocused, children }: { isFocused: boolean; children: ReactNode }) {
  const isInFront = useLaterFocus(isFocused);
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
