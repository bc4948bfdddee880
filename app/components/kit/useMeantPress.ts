import { useLayoutEffect, useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { navigationRef } from '#/core/navigation';
import { overlays } from '#/core/overlays';

const DOUBLE_PRESS_MS = 400;
/** Nobody can see something new and press it in less time. */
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

const OVERLAY = 'overlay';

/** Says which screen, dialog or sheet is in front. */
const frontKey = (): string => {
  const overlay = overlays.front();
  return overlay ? `${OVERLAY} ${overlay.id}` : `${navigationRef.getCurrentRoute()?.key}`;
};

/** What the phone draws at once. */
type Frame = {
  /** Infinite until the user can see the frame. */
  shownAt: number;
};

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
    // The timer runs once the frame is painted, or much later if the phone has something else to do, too.
    setTimeout(() => {
      frame.shownAt = Math.min(Date.now(), drawnAt + MAX_PAINTING_MS);
    });
  });
  return frame;
};

const LONG_AGO = Number.NEGATIVE_INFINITY;

type Place = { x: number; y: number };
type PressInfo = {
  /** By the clock of presses. */
  madeAt: number;
  frontKey: string;
  place?: Place;
};
/** How a control came on the screen. */
type Appearance = {
  label?: string;
  /** How many presses there had been. */
  pressCount: number;
  /** The first frame that showed the control. */
  frame?: Frame;
};

/** The last press that wasn't ignored. */
const lastPress: PressInfo & {
  count: number;
  /** How far the clock of presses is behind the phone's. */
  clockLag: number;
  /** The first frame after the press. */
  answer: Frame;
} = {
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

let pagePressCount = 0;

/** Returns how often the user has pressed something on a page. Presses in dialogs and sheets don't count. */
export const countPagePresses = () => pagePressCount;

/** Returns where a finger has pressed, or undefined for a press by a key or a screen reader. */
const placeOf = (event?: GestureResponderEvent): Place | undefined => {
  const { pageX: x = 0, pageY: y = 0 } = event?.nativeEvent ?? {};
  return x || y ? { x, y } : undefined;
};

/** Returns how far the clock of presses is behind the phone's: it stops while the phone sleeps. */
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
  const isControlNew = pressCount === lastPress.count;
  const isFrontNew = press.frontKey !== lastPress.frontKey;
  if (!isControlNew && !isFrontNew) return false;
  // On phones, keys and screen readers go by another clock than fingers.
  if (press.madeAt < lastPress.madeAt) return false;

  const isDoublePress = press.madeAt - lastPress.madeAt < DOUBLE_PRESS_MS;
  const pressedAt = press.madeAt + clockLagAt(press.madeAt);
  const answeredAt = lastPress.answer.shownAt;
  const isBeforeAiming = pressedAt - answeredAt < AIMING_MS;
  if (isDoublePress || isBeforeAiming) return true;

  const hasAppeared = isControlNew || lastPress.frontKey.startsWith(OVERLAY);
  const appearedAt = isControlNew && frame ? Math.max(frame.shownAt, answeredAt) : answeredAt;
  return hasAppeared && areNear(press.place, lastPress.place) && pressedAt - appearedAt < LINGERING_MS;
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
    if (!press.frontKey.startsWith(OVERLAY)) pagePressCount++;
    work?.(event);
  };
};
