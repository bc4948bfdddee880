import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { Platform } from 'react-native';

/** A second press on "Done" or "Next" isn't meant for what comes up in its place. In milliseconds. */
const DOUBLE_PRESS = 400;

/** `work`, unless the page or its step has only just come up. */
export const useSinglePress = (work: () => void, step = 0) => {
  const isInFront = useIsFocused();
  const shown = useRef(Number.NEGATIVE_INFINITY);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each step comes up anew
  useEffect(() => {
    shown.current = performance.now();
  }, [step, isInFront]);
  return () => {
    if (Platform.OS === 'web' || performance.now() - shown.current > DOUBLE_PRESS) work();
  };
};
