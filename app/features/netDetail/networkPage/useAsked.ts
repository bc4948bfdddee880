import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { appEvents } from '#/core/events';

/** Hears what the cards of the network's page ask of it. Another page of the same network may lie below this one. */
export const useAsked = <T>(name: string, onAsked: (asked: T) => void) => {
  const isInFront = useIsFocused();
  const latest = useRef(onAsked);
  latest.current = onAsked;
  useEffect(
    () => (isInFront ? appEvents.addListener<T>(name, (asked) => latest.current(asked)).remove : undefined),
    [name, isInFront],
  );
};
