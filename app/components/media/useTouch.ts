import { useState } from 'react';
import type { GestureResponderEvent, GestureResponderHandlers, ViewStyle } from 'react-native';

type Move = {
  dx: number;
  dy: number;
  /** By how much two fingers zoom; 1: not at all. */
  factor: number;
  /** The middle of the fingers, on the surface. */
  x: number;
  y: number;
};

type TouchActions = {
  onStart?: () => void;
  onMove: (move: Move) => void;
  /** Called when all fingers are lifted. The speed is in points per millisecond, and 0 after a tap. */
  onEnd?: (speed: { x: number; y: number }) => void;
  onTap?: (x: number, y: number) => void;
  onDoubleTap?: (x: number, y: number) => void;
};

/** Keeps a browser from scrolling and zooming the page when the surface is touched. */
export const touchSurface = { touchAction: 'none', userSelect: 'none' } as ViewStyle;

const TAP_REACH = 8;
const TAP_MS = 400;
const DOUBLE_TAP_MS = 280;

/** Returns the middle of the fingers, and how far they are from it on average. */
const fingersOf = ({ nativeEvent }: GestureResponderEvent) => {
  const touches = nativeEvent.touches?.length ? nativeEvent.touches : [nativeEvent];
  const count = touches.length;
  const x = touches.reduce((sum, touch) => sum + touch.pageX, 0) / count;
  const y = touches.reduce((sum, touch) => sum + touch.pageY, 0) / count;
  const spread = touches.reduce((sum, touch) => sum + Math.hypot(touch.pageX - x, touch.pageY - y), 0) / count;
  return { count, x, y, spread, time: nativeEvent.timestamp };
};

type Fingers = ReturnType<typeof fingersOf>;

const STILL = { x: 0, y: 0 };

/**
 * Returns touch handlers for a surface, which turn what the fingers do into taps, double taps, pushes and zooms, and
 * `setActions`, which sets the functions to be called for these.
 */
const createTouch = () => {
  let actions: TouchActions = { onMove: () => {} };
  /** The surface's corner on the page. */
  let corner = { x: 0, y: 0 };
  let firstFingers: Fingers | undefined;
  let lastFingers: Fingers | undefined;
  let movedDistance = 0;
  let speed = STILL;
  let lastTap = { x: 0, y: 0, time: 0 };

  const tap = (x: number, y: number, time: number) => {
    const isNear = Math.hypot(x - lastTap.x, y - lastTap.y) < 3 * TAP_REACH;
    if (actions.onDoubleTap && isNear && time - lastTap.time < DOUBLE_TAP_MS) {
      lastTap = { x, y, time: 0 };
      actions.onDoubleTap(x, y);
    } else {
      lastTap = { x, y, time };
      actions.onTap?.(x, y);
    }
  };

  /** A touch that something else took over, such as a scrolling list, is no tap and has no speed. */
  const end = (isLifted: boolean) => {
    const [first, last] = [firstFingers, lastFingers];
    firstFingers = undefined;
    lastFingers = undefined;
    if (!first || !last) return;
    const isTap = movedDistance < TAP_REACH && last.time - first.time < TAP_MS;
    if (isLifted && isTap) tap(first.x - corner.x, first.y - corner.y, last.time);
    actions.onEnd?.(isLifted && !isTap ? speed : STILL);
  };

  const move = (before: Fingers, current: Fingers) => {
    const [dx, dy] = [current.x - before.x, current.y - before.y];
    const time = Math.max(current.time - before.time, 1);
    speed = { x: 0.6 * (dx / time) + 0.4 * speed.x, y: 0.6 * (dy / time) + 0.4 * speed.y };
    movedDistance += Math.hypot(dx, dy);
    const factor = before.spread > 1 && current.spread > 1 ? current.spread / before.spread : 1;
    actions.onMove({ dx, dy, factor, x: current.x - corner.x, y: current.y - corner.y });
  };

  const handlers: GestureResponderHandlers = {
    onStartShouldSetResponder: () => true,
    onMoveShouldSetResponder: () => true,
    onResponderTerminationRequest: () => false,
    onResponderGrant: (event) => {
      const { pageX, pageY, locationX, locationY } = event.nativeEvent;
      corner = { x: pageX - locationX, y: pageY - locationY };
      firstFingers = fingersOf(event);
      lastFingers = firstFingers;
      movedDistance = 0;
      speed = STILL;
      actions.onStart?.();
      // Keeps a list around the surface from scrolling.
      return true as never;
    },
    onResponderMove: (event) => {
      const before = lastFingers;
      const current = fingersOf(event);
      lastFingers = current;
      // Adding or lifting a finger moves the middle, which is no movement.
      if (before?.count === current.count) move(before, current);
      // Two fingers are no tap.
      else if (current.count > 1) movedDistance += TAP_REACH;
    },
    onResponderRelease: ({ nativeEvent: { timestamp } }) => {
      // A finger that rested before it was lifted has no speed.
      if (lastFingers && timestamp - lastFingers.time > 60) speed = STILL;
      if (lastFingers) lastFingers = { ...lastFingers, time: timestamp };
      end(true);
    },
    onResponderTerminate: () => end(false),
  };
  return {
    handlers,
    setActions: (newActions: TouchActions) => {
      actions = newActions;
    },
  };
};

/** Turns touches of one or two fingers into movements and taps. The surface's content must let touches through. */
export const useTouch = (actions: TouchActions): GestureResponderHandlers => {
  const [touch] = useState(createTouch);
  touch.setActions(actions);
  return touch.handlers;
};
