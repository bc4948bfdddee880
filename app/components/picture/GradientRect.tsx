import { useId } from 'react';
import { Defs, LinearGradient, Rect, type RectProps, Stop } from 'react-native-svg';

type Props = Pick<RectProps, 'x' | 'y' | 'width' | 'height'> & {
  colors: string[];
  /** Where the last colour is reached, as shares of the width and height. By default straight down. */
  to?: readonly [x: number, y: number];
};

/** A rectangle with a gradient, for a drawing. */
export function GradientRect({ colors, to: [x2, y2] = [0, 1], ...rect }: Props) {
  const id = useId();
  return (
    <>
      <Defs>
        <LinearGradient id={id} x1={0} y1={0} x2={x2} y2={y2}>
          {colors.map((color, index) => (
            <Stop key={color} offset={index / Math.max(colors.length - 1, 1)} stopColor={color} />
          ))}
        </LinearGradient>
      </Defs>
      <Rect {...rect} fill={`url(#${id})`} />
    </>
  );
}
