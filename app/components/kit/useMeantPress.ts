import { useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { navigationRef } from '#/core/navigation';
import { overlays } from '#/core/overlays';

const DOUBLE_PRESS_MS = 400;
/** Nobody aims at what he sees in less time. */
const AIMING_MS = 250;
/**
 * A control that has appeared where the last press was gets no press for this long: the finger is still there. It may
 * belong to a sheet that slides up, or have been covered by a dialog.
 */
const LINGERING_MS = 700;
const FINGERTIP = 44;

const DIALOG = 'dialog';

/** Says which screen or dialog is in front. */
const frontKey = (): string => {
  const dialogs = overlays
    .list()
    .filter(({ entry }) => entry.kind !== 'toast' && !('isCovered' in entry && entry.isCovered));
  const dialog = dialogs.at(-1);
  return dialog ? `${DIALOG} ${dialog.id}` : `${navigationRef.getCurrentRoute()?.key}`;
};

const LONG_AGO = Number.NEGATIVE_INFINITY;

type Place = { x: number; y: number };
type PressInfo = { madeAt: number; frontKey: string; place?: Place };
/** When a control was first drawn, by the clock, and how many presses there had been. */
type Appearance = { label?: string; pressCount: number; at: number };

/** `handledAt` is by the clock. `drawnAt`: when the first frame of its answer was drawn. */
const lastPress: PressInfo & { count: number; handledAt: number; drawnAt: number } = {
  count: 0,
  madeAt: LONG_AGO,
  handledAt: 0,
  drawnAt: LONG_AGO,
  frontKey: '',
};

/** Returns where a finger has pressed, or undefined for a press by a key or a screen reader. */
const placeOf = (event?: GestureResponderEvent): Place | undefined => {
  const { pageX: x = 0, pageY: y = 0 } = event?.nativeEvent ?? {};
  return x || y ? { x, y } : undefined;
};

const areNear = (place?: Place, otherPlace?: Place) =>
  !!place && !!otherPlace && Math.hypot(place.x - otherPlace.x, place.y - otherPlace.y) < FINGERTIP;

/** A slow phone draws the answer late, so that the second press of a double press may come after it. */
const noteDrawing = (madeAt: number) => {
  const startedAt = Date.now();
  requestAnimationFrame(() => {
    lastPress.drawnAt = madeAt + Date.now() - startedAt;
  });
};

/** Returns whether a press is the second of a double press, and hits a control that wasn't there at the first one. */
const isUnmeant = ({ madeAt, frontKey, place }: PressInfo, { pressCount, at }: Appearance): boolean => {
  const isNew = pressCount === lastPress.count;
  const isFrontNew = frontKey !== lastPress.frontKey;
  if (!isNew && !isFrontNew) return false;
  if (madeAt - lastPress.madeAt < DOUBLE_PRESS_MS || madeAt - lastPress.drawnAt < AIMING_MS) return true;
  // Presses have a clock of their own.
  const appearedAt = Math.max(lastPress.madeAt + at - lastPress.handledAt, lastPress.drawnAt);
  const hasAppeared = isNew || lastPress.frontKey.startsWith(DIALOG);
  return hasAppeared && areNear(place, lastPress.place) && madeAt - appearedAt < LINGERING_MS;
};

/**
 * Returns a press handler that ignores the second press of a double press if the control wasn't there at the first one:
 * "Create" that takes the place of "Next", or a button of the page that "Next" has opened. `label`: with another one,
 * it is another control.
 */
export const useMeantPress = (work?: (event: GestureResponderEvent) => void, label?: string) => {
  const appearance = useRef<Appearance>(undefined);
  if (!appearance.current || appearance.current.label !== label) {
    appearance.current = { label, pressCount: lastPress.count, at: Date.now() };
  }
  return (event: GestureResponderEvent) => {
    // When it was made: a slow phone handles it later.
    const madeAt = event?.nativeEvent?.timestamp ?? event?.timeStamp ?? Number.NaN;
    const press: PressInfo = { madeAt, frontKey: frontKey(), place: placeOf(event) };
    const isIgnored = !!appearance.current && isUnmeant(press, appearance.current);
    Object.assign(lastPress, press, { count: lastPress.count + 1, handledAt: Date.now() });
    noteDrawing(madeAt);
    if (!isIgnored) work?.(event);
  };
};
