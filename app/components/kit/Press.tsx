import { type ReactNode, useContext } from 'react';
import { Pressable, type PressableProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { LockContext } from '../screen/fieldContext';
import { focusRing } from '../theme';
import { meantPress } from './meantPress';

type Props = Omit<PressableProps, 'style' | 'children' | 'hitSlop'> & {
  style?: StyleProp<ViewStyle>;
  pressedStyle?: StyleProp<ViewStyle>;
  /** How far the touch area extends beyond the visible one. */
  reach?: number;
  /** A press changes nothing, such as the eye of a password. It works in a locked form, too. */
  onlyShows?: boolean;
  children?: ReactNode;
};

const dim: ViewStyle = { opacity: 0.6 };

/**
 * Makes a row, a card or an icon pressable, also `reach` pixels around it. In a locked form, a press does nothing,
 * unless it `onlyShows` something. For plain buttons, use `Button`.
 */
export function Press({
  style,
  pressedStyle = dim,
  reach = 0,
  onlyShows,
  children,
  disabled,
  onPress,
  ...rest
}: Props) {
  const isLocked = useContext(LockContext) && !onlyShows;
  const isBlocked = isLocked || !!disabled;
  return (
    <Pressable
      role="button"
      aria-disabled={isBlocked}
      {...rest}
      disabled={isBlocked}
      onPress={onPress && meantPress(onPress)}
      hitSlop={reach}
      style={({ pressed }) => [focusRing, style, pressed && !isBlocked && pressedStyle]}
    >
      {/* Browsers ignore `hitSlop`: there, this empty view takes the presses around the content. */}
      {reach ? (
        <View style={{ position: 'absolute', top: -reach, right: -reach, bottom: -reach, left: -reach }} />
      ) : null}
      {children}
    </Pressable>
  );
}
