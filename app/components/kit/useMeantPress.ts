import { useLayoutEffect, useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { navigationRef } from '#/core/navigation';
import { overlays } from '#/core/overlays';

const DOUBLE_PRESS_MS = 400;
/** Nobody aims at what he sees in less time. */
const AIMING_MS = 250;
/**
 * A control that has appeared where the last press was gets no press for this long: the finger is still there. It may
 * belong to a sheet that slides up, or have been covered by a dialog. Quick users press "Next" at each step of a wizard
 * after little more.
 */
const LINGERING_MS = 450;
const FINGERTIP = 44;
/** A slow phone paints a frame in this time. */
const MAX_PAINTING_MS = 250;
/** A slow phone handles a press this much later at most. */
const MAX_HANDLING_MS = 5000;

const DIALOG = 'dialog';

/** Says which screen or dialog is in front. */
const frontKey = (): string => {
  const dialogs = overlays
    .shown()
    .filter(({ entry }) => entry.kind !== 'toast' && !('isCovered' in entry && entry.isCovered));
  const dialog = dialogs.at(-1);
  return dialog ? `${DIALOG} ${dialog.id}` : `${navigationRef.getCurrentRoute()?.key}`;
};

/** One picture on the screen. `shownAt` is infinite until the user can see it. */
type Frame = { shownAt: number };

let nextFrame: Frame | undefined;

/** Returns the frame that will show what is drawn now. On a slow phone that takes a while. */
const awaitFrame = (): Frame => {
  if (nextFrame) return nextFrame;
  const frame: Frame = { shownAt: Number.POSITIVE_INFINITY };
  nextFrame = frame;
  requestAnimationFrame(() => {
    nextFrame = undefined;
    const drawnAt = Date.now();
    frame.shownAt = drawnAt;
    // The frame is painted in between. If the phone does something else then, too, the timer runs much later.
    setTimeout(() => {
      frame.shownAt = Math.min(Date.now(), drawnAt + MAX_PAINTING_MS);
    });
  });
  return frame;
};

const LONG_AGO = Number.NEGATIVE_INFINITY;

type Place = { x: number; y: number };
/** `madeAt` is by the clock of presses. */
type PressInfo = { madeAt: number; frontKey: string; place?: Place };
/** The frame that first showed a control, and how many presses there had been. */
type Appearance = { label?: string; pressCount: number; frame?: Frame };

/**
 * The last press that wasn't ignored. `clockLag`: how far the clock of presses is behind the phone's. `answer`: the first
 * frame after it.
 */
const lastPress: PressInfo & { count: number; clockLag: number; answer: Frame } = {
  count: 0,
  madeAt: LONG_AGO,
  clockLag: 0,
  frontKey: '',
  answer: { shownAt: LONG_AGO },
};

/**
 * Call it when a press gets the rest of its answer only later, such as the page of a tab that was drawn first: nobody
 * has aimed at anything there yet.
 */
export const noteLateAnswer = () => {
  lastPress.answer = awaitFrame();
};

/** Returns where a finger has pressed, or undefined for a press by a key or a screen reader. */
const placeOf = (event?: GestureResponderEvent): Place | undefined => {
  const { pageX: x = 0, pageY: y = 0 } = event?.nativeEvent ?? {};
  return x || y ? { x, y } : undefined;
};

/** Returns how far the clock of presses is behind the phone's. It stops while the phone sleeps. */
const clockLagAt = (madeAt: number) => {
  const lag = Date.now() - madeAt;
  // Also false if one of the two presses has no time, such as one by a screen reader.
  const wasAwake = lag - lastPress.clockLag < MAX_HANDLING_MS;
  return wasAwake ? lastPress.clockLag : lag;
};

const areNear = (place?: Place, otherPlace?: Place) =>
  !!place && !!otherPlace && Math.hypot(place.x - otherPlace.x, place.y - otherPlace.y) < FINGERTIP;

/** Returns whether a press is the second of a double press, and hits a control that wasn't there at the first one. */
const isUnmeant = (press: PressInfo, { pressCount, frame }: Appearance): boolean => {
  const isNew = pressCount === lastPress.count;
  const isFrontNew = press.frontKey !== lastPress.frontKey;
  if (!isNew && !isFrontNew) return false;
  // On phones, keys and screen readers go by another clock than fingers.
  if (press.madeAt < lastPress.madeAt) return false;
  const pressedAt = press.madeAt + clockLagAt(press.madeAt);
  const answeredAt = lastPress.answer.shownAt;
  if (press.madeAt - lastPress.madeAt < DOUBLE_PRESS_MS || pressedAt - answeredAt < AIMING_MS) return true;
  const hasAppeared = isNew || lastPress.frontKey.startsWith(DIALOG);
  const shownAt = isNew && frame ? Math.max(frame.shownAt, answeredAt) : answeredAt;
  return hasAppeared && areNear(press.place, lastPress.place) && pressedAt - shownAt < LINGERING_MS;
};

/**
 * Returns a press handler that ignores the second press of a double press if the control wasn't there at the first one:
 * "Create" that takes the place of "Next", or a button of the page that "Next" has opened. `label`: with another one,
 * it is another control.
 */
export const useMeantPress = (work?: (event: GestureResponderEvent) => void, label?: string) => {
  const appearance = useRef<Appearance>(undefined);
  if (!appearance.current || appearance.current.label !== label) {
    appearance.current = { label, pressCount: lastPress.count };
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each label
  useLayoutEffect(() => {
    if (appearance.current) appearance.current.frame = awaitFrame();
  }, [label]);
  return (event: GestureResponderEvent) => {
    // When it was made: a slow phone handles it later.
    const madeAt = event?.nativeEvent?.timestamp ?? event?.timeStamp ?? Number.NaN;
    const press: PressInfo = { madeAt, frontKey: frontKey(), place: placeOf(event) };
    // An ignored press isn't noted: a third one, just as quick, is ignored, too.
    if (appearance.current && isUnmeant(press, appearance.current)) return;
    // The phone may have been busy, and handle the press late. The smallest lag so far is the right one.
    const clockLag = Math.min(Date.now() - madeAt, clockLagAt(madeAt));
    Object.assign(lastPress, press, { count: lastPress.count + 1, clockLag, answer: awaitFrame() });
    work?.(event);
  };
};
