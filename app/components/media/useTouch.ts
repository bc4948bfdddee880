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

type TouchWork = {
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

const fingers = ({ nativeEvent }: GestureResponderEvent) => {
  const touches = nativeEvent.touches?.length ? nativeEvent.touches : [nativeEvent];
  const count = touches.length;
  const x = touches.reduce((sum, touch) => sum + touch.pageX, 0) / count;
  const y = touches.reduce((sum, touch) => sum + touch.pageY, 0) / count;
  const spread = touches.reduce((sum, touch) => sum + Math.hypot(touch.pageX - x, touch.pageY - y), 0) / count;
  return { count, x, y, spread, time: nativeEvent.timestamp };
};

type Fingers = ReturnType<typeof fingers>;

const createTouch = () => {
  let work: TouchWork = { onMove: () => {} };
  let origin = { x: 0, y: 0 };
  let start: Fingers | undefined;
  let last: Fingers | undefined;
  let path = 0;
  let speed = { x: 0, y: 0 };
  let lastTap = { x: 0, y: 0, time: 0 };

  const tap = (x: number, y: number, time: number) => {
    const near = Math.hypot(x - lastTap.x, y - lastTap.y) < 3 * TAP_REACH;
    if (work.onDoubleTap && near && time - lastTap.time < DOUBLE_TAP_MS) {
      lastTap = { x, y, time: 0 };
      work.onDoubleTap(x, y);
    } else {
      lastTap = { x, y, time };
      work.onTap?.(x, y);
    }
  };

  /** A touch that something else took over, such as a scrolling list, is no tap and has no speed. */
  const end = (lifted: boolean) => {
    const [first, current] = [start, last];
    start = undefined;
    last = undefined;
    if (!first || !current) return;
    const isTap = path < TAP_REACH && current.time - first.time < TAP_MS;
    if (lifted && isTap) tap(first.x - origin.x, first.y - origin.y, current.time);
    work.onEnd?.(lifted && !isTap ? speed : { x: 0, y: 0 });
  };

  const handlers: GestureResponderHandlers = {
    onStartShouldSetResponder: () => true,
    onMoveShouldSetResponder: () => true,
    onResponderTerminationRequest: () => false,
    onResponderGrant: (event) => {
      const { pageX, pageY, locationX, locationY } = event.nativeEvent;
      origin = { x: pageX - locationX, y: pageY - locationY };
      start = fingers(event);
      last = start;
      path = 0;
      speed = { x: 0, y: 0 };
      work.onStart?.();
      // Keeps a list around the surface from scrolling.
      return true as never;
    },
    onResponderMove: (event) => {
      const current = fingers(event);
      const before = last;
      last = current;
      // Adding or lifting a finger moves the middle, which is no movement.
      if (!before || before.count !== current.count) {
        path += current.count > 1 ? TAP_REACH : 0;
        return;
      }
      const [dx, dy] = [current.x - before.x, current.y - before.y];
      const time = Math.max(current.time - before.time, 1);
      speed = { x: 0.6 * (dx / time) + 0.4 * speed.x, y: 0.6 * (dy / time) + 0.4 * speed.y };
      path += Math.hypot(dx, dy);
      const factor = before.spread > 1 && current.spread > 1 ? current.spread / before.spread : 1;
      work.onMove({ dx, dy, factor, x: current.x - origin.x, y: current.y - origin.y });
    },
    onResponderRelease: (event) => {
      // A finger that rested before it was lifted has no speed.
      if (last && event.nativeEvent.timestamp - last.time > 60) speed = { x: 0, y: 0 };
      if (last) last = { ...last, time: event.nativeEvent.timestamp };
      end(true);
    },
    onResponderTerminate: () => end(false),
  };
  return { handlers, set: (next: TouchWork) => (work = next) };
};

/** Turns touches of one or two fingers into movements and taps. The surface's content must let touches through. */
export const useTouch = (work: TouchWork): GestureResponderHandlers => {
  const [touch] = useState(createTouch);
  touch.set(work);
  return touch.handlers;
};
