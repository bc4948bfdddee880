import Svg, { Rect } from 'react-native-svg';
import { Colors } from '#/core/constants/Colors';

type Props = {
  /** How many of the bars are full. */
  level: 1 | 2 | 3 | 4;
  /** How many there are. */
  of?: 3 | 4;
  size?: number;
};

const bars = {
  3: { width: 4, step: 5, heights: [5, 9, 13] },
  4: { width: 3, step: 4, heights: [4, 7, 10, 13] },
};

/**
 * Draws the strength of a signal as bars, of which `level` are filled. Screen readers skip it, because the words stand
 * beside it.
 */
export const SignalBars = ({ level, of = 3, size = 18 }: Props) => {
  const fullColor = level === 1 ? Colors.danger5 : Colors.text2;
  return (
    <Svg width={size} height={size} viewBox="0 0 18 18" aria-hidden>
      {bars[of].heights.map((height, index) => (
        <Rect
          key={height}
          x={2 + index * bars[of].step}
          y={16 - height}
          width={bars[of].width}
          height={height}
          rx={1}
          fill={index < level ? fullColor : Colors.text4}
        />
      ))}
    </Svg>
  );
};
