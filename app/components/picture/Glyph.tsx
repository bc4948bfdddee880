import { G, Path } from 'react-native-svg';
import { type IconName, outlineOf } from '../icon/Iconfont';

type Props = { name: IconName; x: number; y: number; size: number; color: string };

/** An icon in a drawing. `x` and `y` are its middle. */
export const Glyph = ({ name, x, y, size, color }: Props) => (
  <G transform={`translate(${x - size / 2} ${y - size / 2}) scale(${size / 24})`}>
    <Path d={outlineOf(name)} fill={color} />
  </G>
);
