import { memo } from 'react';
import { Rect } from 'react-native-svg';
import { type CalcY, stackSegments } from './plot';

type Props = {
  data: number[];
  colors: string[];
  x1: number;
  x2: number;
  height: number;
  calcYPosition: CalcY;
};

/** One stacked bar, the first value at the bottom. */
export const BarOverlapping = memo(({ data, colors, x1, x2, height, calcYPosition }: Props) =>
  stackSegments(data, calcYPosition, height).map((segment, position) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: a value is known by its position only
    <Rect key={position} x={x1} width={x2 - x1} {...segment} fill={colors[position]} />
  )),
);
