import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { appEvents } from '#/core/events';

/** Listens to the cards of the network's page while it is in front: another page of the same network may lie below. */
export const useAsked = <T>(name: string, onAsked: (asked: T) => void) => {
  const isInFront = useIsFocused();
  const latest = useRef(onAsked);
  latest.current = onAsked;
  useEffect(
    () => (isInFront ? appEvents.addListener<T>(name, (asked) => latest.current(asked)).remove : undefined),
    [name, isInFront],
  );
};
