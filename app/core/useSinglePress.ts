import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { Platform } from 'react-native';

const DOUBLE_PRESS_MS = 400;

/**
 * Returns a press handler that does nothing while the page or its `step` is new: the second press of a double press on "Next"
 * isn't meant for the button that takes its place.
 */
export const useSinglePress = (work: () => void, step = 0) => {
  const isInFront = useIsFocused();
  const shownAt = useRef(Number.NEGATIVE_INFINITY);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step comes up anew
  useEffect(() => {
    shownAt.current = performance.now();
  }, [step, isInFront]);
  return () => {
    if (Platform.OS === 'web' || performance.now() - shownAt.current > DOUBLE_PRESS_MS) work();
  };
};
