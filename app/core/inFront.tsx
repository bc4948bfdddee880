import { useIsFocused } from '@react-navigation/native';
import {
  createContext,
  type ReactNode,
  type RefObject,
  startTransition,
  useContext,
  useDeferredValue,
  useEffect,
  useRef,
  useState,
} from 'react';

export const InFrontContext = createContext(true);

/** Whether data of a screen has changed while another screen covers it. */
export const CoveredNewsContext = createContext<RefObject<boolean>>({ current: false });

/**
 * Returns whether the screen is in front, a little late: the screen that opens or comes back is drawn first, since
 * drawing all parts again may take long. Even if the user returns before that, it says once that the screen was covered.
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

/** Tells the parts of a screen whether it is in front. */
export function InFrontProvider({ children }: { children: ReactNode }) {
  const isFocused = useIsFocused();
  const laterIsFocused = useLaterFocus(isFocused);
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
