import { useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { navigationRef } from '#/core/navigation';
import { overlays } from '#/core/overlays';

const DOUBLE_PRESS_MS = 400;
/** Nobody aims at what he sees in less time. */
const AIMING_MS = 250;

/** Says which screen or dialog is in front. */
const frontKey = (): string => {
  const dialogs = overlays
    .list()
    .filter(({ entry }) => entry.kind !== 'toast' && !('isCovered' in entry && entry.isCovered));
  return `${dialogs.at(-1)?.id ?? navigationRef.getCurrentRoute()?.key}`;
};

const LONG_AGO = Number.NEGATIVE_INFINITY;

/** `drawnAt`: when the first frame of its answer was drawn. */
const lastPress = { count: 0, madeAt: LONG_AGO, drawnAt: LONG_AGO, frontKey: '' };

/** A slow phone draws the answer late, so that the second press of a double press may come after it. */
const noteDrawing = (madeAt: number) => {
  const startedAt = Date.now();
  requestAnimationFrame(() => {
    lastPress.drawnAt = madeAt + Date.now() - startedAt;
  });
};

/**
 * Returns a press handler that ignores the second press of a double press if the control wasn't there at the first one:
 * "Create" that takes the place of "Next", or a button of the page that "Next" has opened. `label`: with another one,
 * it is another control.
 */
export const useMeantPress = (work?: (event: GestureResponderEvent) => void, label?: string) => {
  const appearance = useRef({ label, pressCount: lastPress.count });
  if (appearance.current.label !== label) appearance.current = { label, pressCount: lastPress.count };
  return (event: GestureResponderEvent) => {
    // When it was made: a slow phone handles it later.
    const madeAt = event?.nativeEvent?.timestamp ?? event?.timeStamp ?? Number.NaN;
    const currentFrontKey = frontKey();
    const isNew = appearance.current.pressCount === lastPress.count || currentFrontKey !== lastPress.frontKey;
    const isSecond = madeAt - lastPress.madeAt < DOUBLE_PRESS_MS || madeAt - lastPress.drawnAt < AIMING_MS;
    Object.assign(lastPress, { count: lastPress.count + 1, madeAt, frontKey: currentFrontKey });
    noteDrawing(madeAt);
    if (!isSecond || !isNew) work?.(event);
  };
};
