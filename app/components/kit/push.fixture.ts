import { act } from '@testing-library/react-native';
import type { GestureResponderHandlers } from 'react-native';

type Movement = { along: 'X' | 'Y'; places: number[]; target?: object };

/** Moves a finger from 0 to each of the places, one every tenth of a second, with the events of the framework. */
export const push = (surface: GestureResponderHandlers, { along, places, target }: Movement) => {
  /** Returns the touch event of a step. Step 0 is where the finger begins. */
  const eventAt = (step: number) => {
    const touch: Record<string, unknown> = { touchActive: true, startTimeStamp: 0 };
    touch.previousTimeStamp = 100 * (step - 1);
    touch.currentTimeStamp = 100 * step;
    for (const axis of ['X', 'Y']) {
      touch[`startPage${axis}`] = 0;
      touch[`previousPage${axis}`] = axis === along ? (places[step - 2] ?? 0) : 0;
      touch[`currentPage${axis}`] = axis === along ? (places[step - 1] ?? 0) : 0;
    }
    const touchHistory = {
      numberActiveTouches: 1,
      indexOfSingleActiveTouch: 0,
      mostRecentTimeStamp: 100 * step,
      touchBank: [touch],
    };
    return { target, nativeEvent: { touches: [touch] }, touchHistory } as never;
  };
  act(() => {
    surface.onStartShouldSetResponderCapture?.(eventAt(0));
    let isTaken = false;
    places.forEach((_, index) => {
      const event = eventAt(index + 1);
      if (!isTaken) {
        surface.onMoveShouldSetResponderCapture?.(event);
        isTaken = !!surface.onMoveShouldSetResponder?.(event);
        if (isTaken) surface.onResponderGrant?.(event);
      }
      if (isTaken) surface.onResponderMove?.(event);
    });
    if (isTaken) surface.onResponderRelease?.(eventAt(places.length));
  });
};
