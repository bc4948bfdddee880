import Svg from 'react-native-svg';
import { GradientRect } from '../picture/GradientRect';
import { fill } from '../theme';

/** Fills the background of its parent with a diagonal gradient. */
export const Gradient = ({ from, to }: { from: string; to: string }) => (
  <Svg style={fill} width="100%" height="100%" aria-hidden>
    <GradientRect width="100%" height="100%" colors={[from, to]} to={[1, 1]} />
  </Svg>
);
