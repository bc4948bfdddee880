/*
 * Ties a subscription on any emitter to the life of a React element.
 */
import { useEffect, useRef } from 'react';

type Emitter<E> = { addListener: (eventName: string, listener: (event: E) => void) => { remove: () => void } };
type Props<E> = { target: Emitter<E>; eventName: string; listener: (event: E) => void };

/** Listens for as long as it is mounted, and draws nothing. */
export function Subscribe<E>({ target, eventName, listener }: Props<E>) {
  const latest = useRef(listener);
  // Renewed on each render, so that an inline listener sees current values without subscribing
  // again; only another `target` or `eventName` does that.
  latest.current = listener;
  useEffect(() => {
    const subscription = target.addListener(eventName, (event) => latest.current(event));
    return () => subscription.remove();
  }, [target, eventName]);
  return null;
}
