import { type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import {
  Animated,
  Easing,
  Keyboard,
  PanResponder,
  Platform,
  Pressable,
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  type View,
  type ViewStyle,
} from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { meantPress } from '../kit/meantPress';
import { PageWidth } from '../pageWidth';
import { AboveKeyboard } from '../screen/AboveKeyboard';
import { useInsets } from '../screen/useInsets';
import { fill, noOutline, radius, shadow, space } from '../theme';
import { LayerContext, MOTION_MS } from './layer';
import { nativeDriver } from './motion';
import { useDialog } from './useDialog';

export type SurfacePosition = 'center' | 'bottom' | 'top';

type Props = {
  position?: SurfacePosition;
  backdropOpacity?: number;
  onBackdrop?: () => void;
  /** Called when the box was pulled off its edge of the screen. */
  onSwipe?: () => void;
  /** What a screen reader says first. */
  label?: string;
  alert?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

const MIN_CLOSING_PULL = 80;

const MAX_SHEET_WIDTH = 560;

/**
 * Whether the element lies in a list that is scrolled down. Pulling then scrolls the list and doesn't close the sheet.
 */
const isScrolled = (target: unknown): boolean => {
  const element = target as Partial<HTMLElement> | null | undefined;
  return !!element && (!!element.scrollTop || isScrolled(element.parentElement));
};

/** Animates the box as it appears and disappears. Returns a value between 0 and 1. */
const useAppearance = (isLeaving: boolean) => {
  const [appearance] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const motion = Animated.timing(appearance, {
      toValue: isLeaving ? 0 : 1,
      duration: isLeaving ? MOTION_MS : 240,
      easing: isLeaving ? Easing.in(Easing.cubic) : Easing.out(Easing.cubic),
      useNativeDriver: nativeDriver,
    });
    motion.start();
    return () => motion.stop();
  }, [isLeaving, appearance]);
  return appearance;
};

/**
 * Lets the user close a sheet by pulling it off its edge of the screen: `onSwipe` is called if he pulls it far or fast
 * enough. Returns how far it is pulled, and the touch handlers for it.
 */
const useSwipe = (position: SurfacePosition, onSwipe?: () => void) => {
  const [pulled] = useState(() => new Animated.Value(0));
  const closingDirection = position === 'top' ? -1 : 1;
  const swipe = useRef(onSwipe);
  swipe.current = onSwipe;
  const [pan] = useState(() => {
    let isInScrolledList = false;
    const putBack = () => Animated.spring(pulled, { toValue: 0, bounciness: 0, useNativeDriver: nativeDriver }).start();
    return PanResponder.create({
      onStartShouldSetPanResponderCapture: (event) => {
        isInScrolledList = isScrolled(event.target);
        return false;
      },
      onMoveShouldSetPanResponder: (_, { dx, dy }) => {
        const isPull = dy * closingDirection > 8 && Math.abs(dy) > Math.abs(dx) * 2;
        return !!swipe.current && !isInScrolledList && isPull;
      },
      onPanResponderMove: (_, { dy }) => pulled.setValue(dy * closingDirection > 0 ? dy : 0),
      onPanResponderRelease: (_, { dy, vy }) => {
        const isFar = dy * closingDirection > MIN_CLOSING_PULL;
        const isFast = vy * closingDirection > 0.8;
        if (isFar || isFast) swipe.current?.();
        else putBack();
      },
      // On a phone, a list that begins to scroll takes over the touch.
      onPanResponderTerminate: putBack,
    });
  });
  return { pulled, panHandlers: pan.panHandlers };
};

/**
 * Draws the white box of every dialog, sheet and menu, on the dimmed page. A press beside the box calls `onBackdrop`,
 * pulling it off the screen calls `onSwipe`.
 */
export function Surface({
  position = 'center',
  backdropOpacity = 0.45,
  onBackdrop,
  onSwipe,
  label,
  alert,
  style,
  children,
}: Props) {
  const { leaving } = useContext(LayerContext);
  const insets = useInsets();
  const { width, height } = useWindowDimensions();
  const box = useRef<View>(null);
  // An open keyboard would cover the dialog. In a browser there is none, and the focus has to return later.
  useState(() => Platform.OS !== 'web' && Keyboard.dismiss());
  const appearance = useAppearance(leaving);
  useDialog(box);
  // While the sheet closes, a finger that is still on it must not close it again.
  const { pulled, panHandlers } = useSwipe(position, leaving ? undefined : onSwipe);

  const isSheet = position !== 'center';
  const startOffset = (position === 'top' ? -0.6 : 0.6) * height;
  const transform = isSheet
    ? [
        { translateY: appearance.interpolate({ inputRange: [0, 1], outputRange: [startOffset, 0] }) },
        { translateY: pulled },
      ]
    : [{ scale: appearance.interpolate({ inputRange: [0, 1], outputRange: [0.94, 1] }) }];
  const room: ViewStyle = isSheet
    ? {
        paddingTop: position === 'top' ? insets.top : 0,
        paddingBottom: position === 'bottom' ? insets.bottom : 0,
        maxHeight: (height - insets.top) * 0.88,
      }
    : { maxHeight: height - insets.top - insets.bottom - 2 * space.xxl };

  return (
    <AboveKeyboard style={[styles.page, styles[position]]}>
      <Animated.View style={[styles.backdrop, { opacity: Animated.multiply(appearance, backdropOpacity) }]} />
      <Pressable style={styles.backdropPress} onPress={meantPress(onBackdrop)} tabIndex={-1} accessible={false} />
      <Animated.View
        ref={box}
        role={alert ? 'alertdialog' : 'dialog'}
        aria-label={label}
        aria-modal
        tabIndex={-1}
        {...panHandlers}
        style={[styles.box, styles[`${position}Box`], room, style, { opacity: isSheet ? 1 : appearance, transform }]}
      >
        <PageWidth value={Math.min(width, MAX_SHEET_WIDTH)}>{children}</PageWidth>
      </Animated.View>
    </AboveKeyboard>
  );
}

const styles = StyleSheet.create({
  page: { ...fill, alignItems: 'center' },
  center: { justifyContent: 'center' },
  bottom: { justifyContent: 'flex-end' },
  top: { justifyContent: 'flex-start' },
  backdrop: { ...fill, backgroundColor: Colors.text0 },
  backdropPress: { ...fill, cursor: 'auto' },
  // There may be too little room above the keyboard.
  box: { flexShrink: 1, backgroundColor: Colors.bg3, ...noOutline, ...shadow.raised },
  centerBox: { width: '79.5%', maxWidth: 360, borderRadius: radius.dialog },
  bottomBox: {
    width: '100%',
    maxWidth: MAX_SHEET_WIDTH,
    borderTopLeftRadius: radius.dialog,
    borderTopRightRadius: radius.dialog,
  },
  topBox: {
    width: '100%',
    maxWidth: MAX_SHEET_WIDTH,
    borderBottomLeftRadius: radius.dialog,
    borderBottomRightRadius: radius.dialog,
  },
});
