import { useId } from 'react';
import { View, type ViewProps } from 'react-native';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';
import { fill } from '../theme';

type Props = ViewProps & { width: number; height: number /** From top to bottom. */; stopColors?: string[] };

const VIOLET_TO_BLUE = ['rgb(44,26,117)', 'rgb(82,109,255)', 'rgb(84,172,254)'];

/** A view over a gradient, from deep violet to light blue unless it is told other colours. */
export function GradientBackground({ width, height, stopColors = VIOLET_TO_BLUE, style, children, ...view }: Props) {
  const id = useId();
  return (
    <View {...view} style={[{ width, height }, style]}>
      <Svg width={width} height={height} style={fill} aria-hidden>
        <Defs>
          <LinearGradient id={id} x1="0" y1="0" x2="0" y2="1">
            {stopColors.map((color, at) => (
              <Stop key={color} offset={(at / Math.max(stopColors.length - 1, 1)).toFixed(2)} stopColor={color} />
            ))}
          </LinearGradient>
        </Defs>
        <Rect width={width} height={height} fill={`url(#${id})`} />
      </Svg>
      {children}
    </View>
  );
}
