import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import {
  Animated,
  PanResponder,
  type PanResponderGestureState,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { nativeDriver } from '../overlay/motion';
import { fill } from '../theme';

export type SwipeRowRef = { close: () => void };

type Props = {
  ref?: Ref<SwipeRowRef>;
  /** What lies behind the row. */
  back: ReactNode;
  /** How far it opens. 0: it doesn't. */
  toRight?: number;
  toLeft?: number;
  /** Opens the row this far for a moment, to show that it can be opened, unless the user has moved it. */
  preview?: number;
  /** Pulled further left than `beyond`, the row stays away, and `onGone` is called. */
  pullOff?: { beyond: number; onGone: () => void };
  /** Gets how far the row is open, so that the content behind can follow. */
  onMove?: (offset: number) => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

const SNAP_SPEED = 0.3;

/** A row that uncovers what lies behind it when it is pushed aside. */
export function SwipeRow({ ref, back, toRight = 0, toLeft = 0, preview = 0, pullOff, onMove, style, children }: Props) {
  const [offset] = useState(() => new Animated.Value(0));
  const latest = useRef({ toRight, toLeft, pullOff, onMove });
  latest.current = { toRight, toLeft, pullOff, onMove };

  const pushed = useRef(false);

  const [{ settle, pan }] = useState(() => {
    let restingOffset = 0;
    const moveTo = (to: number) => {
      restingOffset = to;
      latest.current.onMove?.(to);
      const motion = Animated.spring(offset, { toValue: to, bounciness: 0, useNativeDriver: nativeDriver });
      motion.start();
    };
    const pushedTo = ({ dx }: PanResponderGestureState) => {
      const { toRight: right, toLeft: left, pullOff: off } = latest.current;
      return Math.max(Math.min(restingOffset + dx, right), off ? Number.NEGATIVE_INFINITY : -left);
    };
    const responder = PanResponder.create({
      onMoveShouldSetPanResponder: (_, { dx, dy }) => Math.abs(dx) > 8 && Math.abs(dx) > Math.abs(dy) * 1.5,
      onPanResponderGrant: () => {
        pushed.current = true;
      },
      onPanResponderMove: (_, gesture) => {
        const pushedOffset = pushedTo(gesture);
        offset.setValue(pushedOffset);
        latest.current.onMove?.(pushedOffset);
      },
      onPanResponderTerminationRequest: () => false,
      onPanResponderRelease: (_, gesture) => {
        const { toRight: right, toLeft: left, pullOff: off } = latest.current;
        const { vx } = gesture;
        const pushedOffset = pushedTo(gesture);
        if (off && pushedOffset < -off.beyond) return off.onGone();
        const way = pushedOffset > 0 ? right : -left;
        const fast = Math.abs(vx) > SNAP_SPEED;
        const open = fast ? vx > 0 === pushedOffset > 0 : Math.abs(pushedOffset) > Math.abs(way) / 2;
        moveTo(open ? way : 0);
      },
      onPanResponderTerminate: () => moveTo(0),
    });
    return { settle: moveTo, pan: responder.panHandlers };
  });

  useImperativeHandle(ref, () => ({ close: () => settle(0) }), [settle]);
  useEffect(() => {
    if (!preview) return;
    const show = (offset: number) => () => {
      if (!pushed.current) settle(offset);
    };
    const timers = [setTimeout(show(preview), 3000), setTimeout(show(0), 3600)];
    return () => timers.forEach(clearTimeout);
  }, [preview, settle]);

  return (
    <View style={style}>
      {/* For the keyboard: the actions behind the row show while one of them has the focus. */}
      <View style={fill} {...{ onFocus: () => settle(-toLeft || toRight), onBlur: () => settle(0) }}>
        {back}
      </View>
      <Animated.View
        {...pan}
        style={[styles.front, { transform: [{ translateX: offset }] }, { touchAction: 'pan-y' } as ViewStyle]}
      >
        {children}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({ front: { backgroundColor: Colors.bg3, userSelect: 'none' } });
