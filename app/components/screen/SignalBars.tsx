import Svg, { Rect } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';

type Props = {
  /** How many of the three bars are full. */
  level: 1 | 2 | 3;
  size?: number;
};

/** How well a radio is heard. It says nothing to a screen reader: the words stand beside it. */
export const SignalBars = ({ level, size = 18 }: Props) => (
  <Svg width={size} height={size} viewBox="0 0 18 18" aria-hidden>
    {[5, 9, 13].map((height, at) => (
      <Rect
        key={height}
        x={2 + at * 5}
        y={16 - height}
        width={4}
        height={height}
        rx={1}
        fill={at >= level ? Colors.text4 : level === 1 ? Colors.danger5 : Colors.text2}
      />
    ))}
  </Svg>
);
