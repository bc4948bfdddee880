import Svg from 'react-native-svg';
import { fill } from '../theme';
import { GradientRect } from './GradientRect';

/** Fills the background of its parent with a diagonal gradient. */
export const Gradient = ({ from, to }: { from: string; to: string }) => (
  <Svg style={fill} width="100%" height="100%" aria-hidden>
    <GradientRect width="100%" height="100%" colors={[from, to]} to={[1, 1]} />
  </Svg>
);
