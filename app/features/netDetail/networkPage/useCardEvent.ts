import { useEffect, useRef } from 'react';
import { appEvents } from '#/core/events';
import { useIsInFront } from '#/core/inFront';

/** Listens to the cards of the network's page while it is in front: another page of the same network may lie below. */
export const useCardEvent = <T>(name: string, onEvent: (event: T) => void) => {
  const isInFront = useIsInFront();
  const latestListener = useRef(onEvent);
  latestListener.current = onEvent;
  useEffect(
    () => (isInFront ? appEvents.addListener<T>(name, (event) => latestListener.current(event)).remove : undefined),
    [name, isInFront],
  );
};
