import { type ReactNode, useContext } from 'react';
import {
  ActivityIndicator,
  type GestureResponderEvent,
  PixelRatio,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { FaultyFieldsContext, LockContext } from '../screen/fieldContext';
import { roomFor, textWidth } from '../textWidth';
import { focusRing, hintColor, lineOf, radius, size as sizes, space, type as texts, unusable } from '../theme';
import { meantPress } from './meantPress';
import { memoControl } from './memoControl';

type ButtonType = 'primary' | 'danger' | 'text';

export type ButtonProps = {
  /** None: white with a border. */
  type?: ButtonType;
  /** None: fills the width, for the foot of a page or a dialog. With a size, the label has one line. */
  size?: 'large' | 'lm' | 'middle' | 'small';
  disabled?: boolean;
  /** Shows a spinner and takes no presses. */
  loading?: boolean;
  icon?: ReactNode;
  onPress?: (event: GestureResponderEvent) => void;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  accessibilityLabel?: string;
  testID?: string;
  children?: ReactNode;
};

/** Wider labels get less padding, so that two buttons fit side by side on a narrow phone. */
const MAX_HALF_ROW_LABEL = 98;

/** Some phones draw Cyrillic letters wider than they are measured. */
const DRAWN_WIDTH_FACTOR = 1.08;

/** Makes room for a long label: a button with a `size` gets wider, others get less padding. */
const boxFor = (label: ReactNode, size?: keyof typeof boxes): ViewStyle | false => {
  if (typeof label !== 'string') return false;
  if (!size) return roomFor(label, texts.name) > MAX_HALF_ROW_LABEL && styles.full;
  const { width, ...box } = boxes[size];
  const padding = 'paddingHorizontal' in box ? box.paddingHorizontal : space.l;
  const letters = { ...(size === 'small' ? styles.small : styles.sized), fontWeight: '600' };
  const needed = textWidth(label, letters) * DRAWN_WIDTH_FACTOR * PixelRatio.getFontScale() + 2 * (padding + BORDER);
  return needed > width && { width: Math.ceil(needed) };
};

/**
 * The application's button. It can't be pressed while it is loading or its form is locked. After a press on a primary
 * one, the form scrolls to its first faulty field, if there is any.
 */
export const Button = memoControl(function Button({
  type,
  size,
  disabled,
  loading,
  icon,
  onPress,
  style,
  textStyle,
  accessibilityLabel,
  testID,
  children,
}: ButtonProps) {
  const faultyFields = useContext(FaultyFieldsContext);
  const isBlocked = useContext(LockContext) || disabled || loading;
  const press = meantPress(
    (event) => {
      onPress?.(event);
      // Scrolls to the first faulty field if the form wasn't saved.
      if (type === 'primary') faultyFields?.show();
    },
    typeof children === 'string' ? children : undefined,
  );
  const looksDisabled = disabled && !loading;
  const face = faces[type ?? 'plain'];
  const reach = size && size !== 'large' ? (sizes.touch - boxes[size].height) / 2 + BORDER : 0;
  const label = [texts.name, size && styles.sized, size === 'small' && styles.small, { color: face.color }];
  return (
    <Pressable
      role="button"
      aria-label={accessibilityLabel}
      aria-disabled={!!isBlocked}
      aria-busy={!!loading}
      disabled={isBlocked}
      hitSlop={reach}
      testID={testID}
      onPress={press}
      style={({ pressed }) => [
        focusRing,
        styles.box,
        face.box,
        size && boxes[size],
        boxFor(children, size),
        pressed && face.pressed,
        looksDisabled && face.disabled,
        style,
      ]}
    >
      {({ pressed }) => (
        <>
          {reach ? <View style={[styles.reach, { top: -reach, bottom: -reach }]} /> : null}
          {loading ? <ActivityIndicator aria-hidden size={size === 'small' ? 14 : 18} color={face.color} /> : icon}
          {typeof children === 'string' || typeof children === 'number' || Array.isArray(children) ? (
            <Text
              numberOfLines={size ? 1 : 2}
              style={[styles.label, label, looksDisabled && face.disabledText, pressed && styles.fadedText, textStyle]}
            >
              {children}
            </Text>
          ) : (
            children
          )}
        </>
      )}
    </Pressable>
  );
});

export const BORDER = 1;

const boxes = {
  large: { width: 300, height: 44 },
  lm: { width: 150, height: 36, minHeight: 36 },
  middle: { width: 112, height: 36, minHeight: 36 },
  small: { width: 83, height: 24, minHeight: 24, paddingHorizontal: 8, paddingVertical: 0, gap: 4 },
} as const;

const styles = StyleSheet.create({
  box: {
    minHeight: sizes.button,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.s,
    paddingHorizontal: space.l,
    paddingVertical: 4,
    borderRadius: radius.full,
    borderWidth: BORDER,
    maxWidth: '100%',
    borderColor: 'transparent',
  },
  full: { paddingHorizontal: 6 },
  reach: { position: 'absolute', left: 0, right: 0 },
  label: { flexShrink: 1, textAlign: 'center' },
  sized: { fontSize: 14, lineHeight: lineOf(20) },
  small: { fontSize: 12, lineHeight: lineOf(16) },
  fadedText: { opacity: 0.4 },
});

type Face = { color: string; box: ViewStyle; pressed: ViewStyle; disabled: ViewStyle; disabledText?: TextStyle };

const filledDisabled: Pick<Face, 'disabled' | 'disabledText'> = {
  disabled: { backgroundColor: Colors.line2 },
  disabledText: { color: Colors.text2 },
};

const faces: Record<ButtonType | 'plain', Face> = {
  primary: {
    color: Colors.bg3,
    box: { backgroundColor: Colors.primary5 },
    pressed: { backgroundColor: `${Colors.primary5}AD` },
    ...filledDisabled,
  },
  danger: {
    color: Colors.bg3,
    box: { backgroundColor: Colors.danger5 },
    pressed: { backgroundColor: `${Colors.danger5}AD` },
    ...filledDisabled,
  },
  plain: {
    color: Colors.text1,
    box: { backgroundColor: Colors.bg3, borderColor: Colors.line1 },
    pressed: { backgroundColor: Colors.bg1 },
    disabled: { backgroundColor: Colors.bg1, borderColor: Colors.line2 },
    disabledText: { color: hintColor },
  },
  text: { color: Colors.primary5, box: {}, pressed: { backgroundColor: Colors.primary1 }, disabled: unusable },
};
