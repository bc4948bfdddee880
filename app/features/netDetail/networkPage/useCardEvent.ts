import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useRef } from 'react';
import { appEvents } from '#/core/events';

/** Listens to the cards of the network's page while it is in front: another page of the same network may lie below. */
export const useCardEvent = <T>(name: string, onEvent: (event: T) => void) => {
  const navigation = useContext(NavigationContext);
  const latestListener = useRef(onEvent);
  latestListener.current = onEvent;
  useEffect(() => {
    const listener = (event: T) => {
      // `useIsInFront` says so late: a press right after the user's return would be lost.
      if (navigation?.isFocused() !== false) latestListener.current(event);
    };
    return appEvents.addListener<T>(name, listener).remove;
  }, [name, navigation]);
};
