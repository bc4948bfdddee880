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

type Limits = Required<Pick<Props, 'toRight' | 'toLeft'>> & Pick<Props, 'pullOff' | 'onMove'>;

/** Returns where the row comes to rest when the user lets go of it: open or closed. */
const restingOffsetAfter = (pushedOffset: number, speed: number, { toRight, toLeft }: Limits) => {
  const openOffset = pushedOffset > 0 ? toRight : -toLeft;
  const isFast = Math.abs(speed) > SNAP_SPEED;
  const isPushedOpen = speed > 0 === pushedOffset > 0;
  const isHalfOpen = Math.abs(pushedOffset) > Math.abs(openOffset) / 2;
  const willOpen = isFast ? isPushedOpen : isHalfOpen;
  return willOpen ? openOffset : 0;
};

/**
 * Lets the user push a row sideways. Returns the row's offset, the touch handlers for it, `moveTo`, which moves it
 * without the user, and whether he has ever pushed it.
 */
const usePush = (limits: Limits) => {
  const [offset] = useState(() => new Animated.Value(0));
  const latest = useRef(limits);
  latest.current = limits;
  const wasPushed = useRef(false);

  const [{ moveTo, panHandlers }] = useState(() => {
    let restingOffset = 0;
    const moveTo = (newOffset: number) => {
      restingOffset = newOffset;
      latest.current.onMove?.(newOffset);
      Animated.spring(offset, { toValue: newOffset, bounciness: 0, useNativeDriver: nativeDriver }).start();
    };
    const pushedOffsetOf = ({ dx }: PanResponderGestureState) => {
      const { toRight, toLeft, pullOff } = latest.current;
      return Math.max(Math.min(restingOffset + dx, toRight), pullOff ? Number.NEGATIVE_INFINITY : -toLeft);
    };
    const responder = PanResponder.create({
      onMoveShouldSetPanResponder: (_, { dx, dy }) => Math.abs(dx) > 8 && Math.abs(dx) > Math.abs(dy) * 1.5,
      onPanResponderGrant: () => {
        wasPushed.current = true;
      },
      onPanResponderMove: (_, gesture) => {
        const pushedOffset = pushedOffsetOf(gesture);
        offset.setValue(pushedOffset);
        latest.current.onMove?.(pushedOffset);
      },
      onPanResponderTerminationRequest: () => false,
      onPanResponderRelease: (_, gesture) => {
        const { pullOff } = latest.current;
        const pushedOffset = pushedOffsetOf(gesture);
        if (pullOff && pushedOffset < -pullOff.beyond) pullOff.onGone();
        else moveTo(restingOffsetAfter(pushedOffset, gesture.vx, latest.current));
      },
      onPanResponderTerminate: () => moveTo(0),
    });
    return { moveTo, panHandlers: responder.panHandlers };
  });
  return { offset, wasPushed, moveTo, panHandlers };
};

/**
 * A row that uncovers what lies behind it when the user pushes it aside. With `preview`, it moves aside once by itself,
 * to show him that it can.
 */
export function SwipeRow({ ref, back, toRight = 0, toLeft = 0, preview = 0, pullOff, onMove, style, children }: Props) {
  const { offset, wasPushed, moveTo, panHandlers } = usePush({ toRight, toLeft, pullOff, onMove });

  useImperativeHandle(ref, () => ({ close: () => moveTo(0) }), [moveTo]);
  useEffect(() => {
    if (!preview) return;
    const moveIfUntouched = (newOffset: number) => {
      if (!wasPushed.current) moveTo(newOffset);
    };
    const timers = [setTimeout(moveIfUntouched, 3000, preview), setTimeout(moveIfUntouched, 3600, 0)];
    return () => timers.forEach(clearTimeout);
  }, [preview, moveTo, wasPushed]);

  return (
    <View style={style}>
      {/* For the keyboard: the actions behind the row show while one of them has the focus. */}
      <View style={fill} {...{ onFocus: () => moveTo(-toLeft || toRight), onBlur: () => moveTo(0) }}>
        {back}
      </View>
      <Animated.View
        {...panHandlers}
        style={[styles.front, { transform: [{ translateX: offset }] }, { touchAction: 'pan-y' } as ViewStyle]}
      >
        {children}
      </Animated.View>
    </View>
  );
}

const styles = StyleSheet.create({ front: { backgroundColor: Colors.bg3, userSelect: 'none' } });
