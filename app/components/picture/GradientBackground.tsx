import { View, type ViewProps } from 'react-native';
import Svg from 'react-native-svg';
import { fill } from '../theme';
import { GradientRect } from './GradientRect';

type Props = ViewProps & {
  width: number;
  height: number;
  /** From top to bottom. */
  stopColors?: string[];
};

const VIOLET_TO_BLUE = ['rgb(44,26,117)', 'rgb(82,109,255)', 'rgb(84,172,254)'];

/** A view over a gradient, by default from deep violet to light blue. */
export function GradientBackground({ width, height, stopColors = VIOLET_TO_BLUE, style, children, ...view }: Props) {
  return (
    <View {...view} style={[{ width, height }, style]}>
      <Svg width={width} height={height} style={fill} aria-hidden>
        <GradientRect width={width} height={height} colors={stopColors} />
      </Svg>
      {children}
    </View>
  );
}
