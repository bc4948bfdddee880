import { useId } from 'react';
import { View, type ViewProps } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { fill } from '../theme';

type Props = ViewProps & { width: number; height: number };

/** A view over a gradient from deep violet to light blue. */
export function GradientBackground({ width, height, style, children, ...view }: Props) {
  const id = useId();
  return (
    <View {...view} style={[{ width, height }, style]}>
      <Svg width={width} height={height} style={fill} aria-hidden>
        <Defs>
          <LinearGradient id={id} x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor="rgb(44,26,117)" />
            <Stop offset="0.5" stopColor="rgb(82,109,255)" />
            <Stop offset="1" stopColor="rgb(84,172,254)" />
          </LinearGradient>
        </Defs>
        <Rect width={width} height={height} fill={`url(#${id})`} />
      </Svg>
      {children}
    </View>
  );
}
