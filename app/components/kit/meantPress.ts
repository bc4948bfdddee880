import type { GestureResponderEvent } from 'react-native';
import { currentNav, innermostRoute } from '#/core/navigation';
import { overlays } from '#/core/overlays';

/** Phones tell when and where a press was made. Browsers number the presses of a double press in `detail`. */
type Press = { timestamp?: number; pageX?: number; pageY?: number; detail?: number };

/** Quick users press “Back” on the next page after little more. */
const DOUBLE_PRESS_MS = 450;
/** The finger moves so little between the two presses of a double press, and more between two neighbouring buttons. */
const SAME_SPOT = 12;

let lastPress = { handledAt: NaN, pageX: NaN, pageY: NaN };
/** What the last press that counted has hit. */
let lastTarget: unknown[] = [];

/**
 * Returns a press handler that ignores the second press of a double press if the first one has put something else under
 * the finger: "Create" in the place of "Next", the next row, or another page. All other presses count. A control with
 * another `label` is another one.
 */
export const meantPress =
  (work?: (event: GestureResponderEvent) => void, label?: string) => (event: GestureResponderEvent) => {
    const { timestamp = NaN, pageX = NaN, pageY = NaN, detail }: Press = event?.nativeEvent ?? {};
    const isQuick = timestamp - lastPress.handledAt < DOUBLE_PRESS_MS;
    const isNear = Math.hypot(pageX - lastPress.pageX, pageY - lastPress.pageY) < SAME_SPOT;
    const isSecond = detail === undefined ? isQuick && isNear : detail > 1;
    lastPress = { handledAt: performance.now(), pageX, pageY };

    // A slow phone may still show the button of a page that is covered by now.
    const frontKey = overlays.front()?.id ?? innermostRoute(currentNav())?.key;
    const target = [event?.currentTarget, label, frontKey];
    if (isSecond && target.some((part, index) => part !== lastTarget[index])) return;
    lastTarget = target;
    work?.(event);
  };
