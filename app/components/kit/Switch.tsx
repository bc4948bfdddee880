import { useEffect, useState } from 'react';
import { ActivityIndicator, Animated, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { nativeDriver } from '../overlay/motion';
import { useControlName, useIsFixed } from '../screen/fieldContext';
import { size as sizes, unusable } from '../theme';
import { kitTheme } from './kitTheme';
import { Press } from './Press';

type Props = {
  value?: boolean;
  onChange?: (value: boolean) => void;
  size?: 'lg' | 'md' | 'sm';
  disabled?: boolean;
  /** The change is on its way to the device. */
  loading?: boolean;
  /** Of the track. */
  onColor?: string;
  /** Of the thumb when on. */
  thumbColor?: string;
  offThumbColor?: string;
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
};

const { stScale } = kitTheme;
const boxes = {
  lg: { width: kitTheme.stLgWidth, height: kitTheme.stLgHeight * stScale, thumb: kitTheme.stRockerLgSize * stScale },
  md: { width: kitTheme.stMdWidth, height: kitTheme.stMdHeight * stScale, thumb: kitTheme.stRockerMdSize * stScale },
  sm: { width: kitTheme.stSmWidth * stScale, height: kitTheme.stSmHeight * stScale, thumb: kitTheme.stRockerSmSize },
};

/** Switches something on or off. It shows the new state once its parent passes it. */
export function Switch({
  value = false,
  onChange,
  size = 'lg',
  disabled,
  loading,
  onColor = kitTheme.stActiveColor,
  thumbColor = kitTheme.stRockerInactiveColor,
  offThumbColor = kitTheme.stRockerInactiveColor,
  accessibilityLabel,
  style,
}: Props) {
  const name = useControlName(accessibilityLabel);
  const isFixed = useIsFixed(disabled);
  const { width, height, thumb } = boxes[size];
  const gap = (height - thumb) / 2;
  const [position] = useState(() => new Animated.Value(value ? 1 : 0));
  useEffect(() => {
    Animated.timing(position, { toValue: value ? 1 : 0, duration: 160, useNativeDriver: nativeDriver }).start();
  }, [position, value]);
  const translateX = position.interpolate({ inputRange: [0, 1], outputRange: [gap, width - thumb - gap] });
  const offColor = isFixed ? kitTheme.stDisabledInactiveColor : kitTheme.stInactiveColor;
  const rimColor = isFixed ? kitTheme.stDisabledShadowColor : kitTheme.stDefaultShadowColor;
  return (
    <Press
      role="switch"
      aria-checked={value}
      aria-label={name}
      aria-busy={!!loading}
      disabled={isFixed || loading}
      reach={(sizes.touch - height) / 2}
      onPress={() => onChange?.(!value)}
      style={[
        { width, height, borderRadius: height / 2, backgroundColor: value ? onColor : offColor },
        !value && { boxShadow: `inset 0 0 0 1px ${rimColor}` },
        styles.track,
        isFixed && unusable,
        style,
      ]}
    >
      <Animated.View
        style={[
          styles.thumb,
          { width: thumb, height: thumb, borderRadius: thumb / 2, transform: [{ translateX }] },
          { backgroundColor: value ? thumbColor : offThumbColor },
        ]}
      >
        {loading ? <ActivityIndicator aria-hidden size={thumb - 6} color={onColor} /> : null}
      </Animated.View>
    </Press>
  );
}

const styles = StyleSheet.create({
  track: { justifyContent: 'center' },
  thumb: { alignItems: 'center', justifyContent: 'center', boxShadow: '0 1px 3px rgba(15, 23, 40, 0.2)' },
});
