import { useEffect, useState } from 'react';
import { Animated, type StyleProp, View, type ViewStyle } from 'react-native';
import { useControlName } from '../screen/fieldContext';
import { radius } from '../theme';
import { kitTheme } from './kitTheme';

type Props = {
  /** 0 to 100. */
  percent?: number | null;
  /** Animates changes. */
  easing?: boolean;
  /** In milliseconds. */
  duration?: number;
  style?: StyleProp<ViewStyle>;
  barStyle?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
};

const normalPercent = (percent?: number | null) => Math.min(Math.max(percent || 0, 0), 100);

export function Progress({ percent = 0, easing = true, duration = 300, style, barStyle, accessibilityLabel }: Props) {
  const name = useControlName(accessibilityLabel);
  const wanted = normalPercent(percent);
  const [current] = useState(() => new Animated.Value(easing ? 0 : wanted));
  useEffect(() => {
    if (easing) Animated.timing(current, { toValue: wanted, duration, useNativeDriver: false }).start();
    else current.setValue(wanted);
  }, [current, wanted, easing, duration]);
  const width = current.interpolate({ inputRange: [0, 100], outputRange: ['0%', '100%'] });
  return (
    <View
      accessible
      role="progressbar"
      aria-label={name}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(wanted)}
      style={[kitTheme.progressWrapper, { borderRadius: radius.full }, style]}
    >
      <Animated.View style={[kitTheme.progressBar, { borderRadius: radius.full }, barStyle, { width }]} />
    </View>
  );
}
