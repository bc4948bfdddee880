import { useLayoutEffect, useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { currentNav } from '#/core/navigation';
import { overlays } from '#/core/overlays';

// All times are those of `performance.now()`. Phones and browsers date presses by the same clock, which nobody can set.

/** Nobody can see something new and press it in less time. */
const AIMING_MS = 250;
/**
 * For this long, the finger may still be where it has pressed last. Quick users press "Next" at each step of a wizard
 * after little more.
 */
const LINGERING_MS = 450;
/** Quick users press "Back" or a key again after little more. */
const DOUBLE_PRESS_MS = 400;
const FINGERTIP = 44;
/** The finger moves so little between the two presses of a double press, and more between two neighbouring buttons. */
const SAME_SPOT = 12;
/** A slow phone paints a frame in this time. */
const MAX_PAINTING_MS = 250;
/** A slow phone handles a press this much later at most. */
const MAX_HANDLING_MS = 5000;

/** What the phone draws at once. */
type Frame = {
  /** In the future until the user can see the frame. */
  shownAt: number;
};

let nextFrame: Frame | undefined;

/** Returns the frame that will show what is drawn now. On a slow phone that takes a while. */
const awaitFrame = (): Frame => {
  const now = performance.now();
  if (nextFrame && now < nextFrame.shownAt) return nextFrame;
  // Presses must count again even if no frame ever comes.
  const frame: Frame = { shownAt: now + MAX_HANDLING_MS };
  nextFrame = frame;
  requestAnimationFrame(() => {
    nextFrame = undefined;
    const drawnAt = performance.now();
    frame.shownAt = drawnAt;
    // The timer runs once the frame is painted, or much later if the phone has something else to do, too.
    setTimeout(() => {
      frame.shownAt = Math.min(performance.now(), drawnAt + MAX_PAINTING_MS);
    });
  });
  return frame;
};

type PressInfo = {
  madeAt: number;
  /** Where the finger was. Presses by keys and screen readers are all at the same place, the screen's corner. */
  x: number;
  y: number;
  /** Which screen, dialog or sheet was in front. */
  frontKey?: string | number;
  isInOverlay: boolean;
};

/** How a control came on the screen. */
type Appearance = {
  label?: string;
  /** How many presses there had been. */
  pressCount: number;
  /** The first frame that showed the control. */
  frame?: Frame;
};

type Control = { current: Appearance };

const LONG_AGO = Number.NEGATIVE_INFINITY;

/** The last press that wasn't ignored. `control` had this `label`; `answer`: the first frame after the press. */
const lastPress: PressInfo & { count: number; answer: Frame; control?: Control; label?: string } = {
  count: 0,
  madeAt: LONG_AGO,
  x: LONG_AGO,
  y: LONG_AGO,
  isInOverlay: false,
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

/** Returns when a press was made: a slow phone handles it later. */
const timeOf = ({ timestamp, timeStamp = timestamp }: { timestamp?: number; timeStamp?: number }): number => {
  const now = performance.now();
  // A phone tells no time for presses by keys and screen readers.
  const isKnown = timeStamp !== undefined && now - timeStamp < MAX_HANDLING_MS;
  return isKnown ? timeStamp : now;
};

const describePress = (event: GestureResponderEvent): PressInfo => {
  // In a browser, keys pass on its own event.
  const nativeEvent = event.nativeEvent ?? event;
  const { pageX: x = 0, pageY: y = 0 } = nativeEvent;
  const overlay = overlays.front();
  // The tabs of a screen stay in front, whichever of them is open.
  const { routes = [], index = 0 } = currentNav() ?? {};
  const frontKey = overlay?.id ?? routes[index]?.key;
  return { madeAt: timeOf(nativeEvent), x, y, frontKey, isInOverlay: !!overlay };
};

/**
 * Returns whether the user can't have meant what he has pressed: it has come under his finger since his last press, and
 * he has had no time to see it, or to take his finger away.
 */
const isUnmeant = (press: PressInfo, control: Control): boolean => {
  const { label, pressCount, frame } = control.current;
  const isNew = pressCount === lastPress.count;
  const distance = Math.hypot(press.x - lastPress.x, press.y - lastPress.y);
  const isByFinger = press.x !== 0 || press.y !== 0;
  const sinceLastPress = press.madeAt - lastPress.madeAt;
  if (!isNew && press.frontKey === lastPress.frontKey) {
    // The first press may have moved it there, such as the next row after the pressed one was deleted.
    const isMoved = isByFinger && control !== lastPress.control && distance < SAME_SPOT;
    return isMoved && sinceLastPress < DOUBLE_PRESS_MS;
  }
  const isNear = distance < FINGERTIP;
  const answeredAt = lastPress.answer.shownAt;
  // Dialogs and buttons may also appear by themselves, just as the user presses there. Rows are often drawn anew. On the
  // application's first screen, there was nothing else to press.
  const isButton = label !== undefined && lastPress.count > 0;
  const hasOwnTime = isNew && (press.isInOverlay || isButton || isNear);
  const appearedAt = hasOwnTime ? Math.max(answeredAt, frame?.shownAt ?? LONG_AGO) : answeredAt;
  if (press.madeAt - appearedAt < AIMING_MS) return true;
  // A page that was only covered is there at once.
  const isUncovered = !isNew && !lastPress.isInOverlay;
  return isNear && sinceLastPress < (isByFinger && !isUncovered ? LINGERING_MS : DOUBLE_PRESS_MS);
};

/** Notes how the control came on the screen that is drawn with the caller. With another `label`, it is another one. */
const useControl = (text?: string): Control => {
  // "Add 2" is the same button as "Add 1".
  const label = text?.replace(/\d+/g, '');
  const control = useRef<Appearance>({ label, pressCount: lastPress.count });
  if (control.current.label !== label) {
    // Once its work is done, "Start" is the button again that the user has pressed.
    const isBack = lastPress.control === control && lastPress.label === label;
    control.current = { label, pressCount: isBack ? -1 : lastPress.count };
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each label
  useLayoutEffect(() => {
    control.current.frame = awaitFrame();
  }, [label]);
  return control;
};

/** Returns a function that tells whether the user can have meant a touch on the part of the screen that the caller draws. */
export const useIsMeant = () => {
  const control = useControl();
  return (event: GestureResponderEvent) => !isUnmeant(describePress(event), control);
};

/**
 * Returns a press handler that ignores the second press of a double press if the control wasn't there at the first one:
 * "Create" that takes the place of "Next", or a button of the page that "Next" has opened. `label`: with another one,
 * it is another control.
 */
export const useMeantPress = (work?: (event: GestureResponderEvent) => void, label?: string) => {
  const control = useControl(label);
  return (event: GestureResponderEvent) => {
    const press = describePress(event ?? {});
    // An ignored press isn't noted: a third one, just as quick, is ignored, too. Only code presses without an event.
    if (event && isUnmeant(press, control)) return;
    Object.assign(lastPress, press, {
      count: lastPress.count + 1,
      answer: awaitFrame(),
      control,
      label: control.current.label,
    });
    if (!press.isInOverlay) pagePressCount++;
    work?.(event);
  };
};
