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

/** A bar that is filled up to `percent`. With `easing` it moves there slowly. */
export function Progress({ percent = 0, easing = true, duration = 300, style, barStyle, accessibilityLabel }: Props) {
  const name = useControlName(accessibilityLabel);
  const endPercent = normalPercent(percent);
  const [drawnPercent] = useState(() => new Animated.Value(easing ? 0 : endPercent));
  useEffect(() => {
    if (easing) Animated.timing(drawnPercent, { toValue: endPercent, duration, useNativeDriver: false }).start();
    else drawnPercent.setValue(endPercent);
  }, [drawnPercent, endPercent, easing, duration]);
  const width = drawnPercent.interpolate({ inputRange: [0, 100], outputRange: ['0%', '100%'] });
  return (
    <View
      accessible
      role="progressbar"
      aria-label={name}
      aria-valuemin={0}
      aria-valuemax={100}
      aria-valuenow={Math.round(endPercent)}
      style={[kitTheme.progressWrapper, { borderRadius: radius.full }, style]}
    >
      <Animated.View style={[kitTheme.progressBar, { borderRadius: radius.full }, barStyle, { width }]} />
    </View>
  );
}
