import { memo } from 'react';
import { G, Rect } from 'react-native-svg';
import type { CalcY } from '../chart/plot';

type Props = {
  data: number[];
  colors: string[];
  x: number;
  width: number;
  height: number;
  calcYPosition: CalcY;
};

/** Draws one bar for each value of an item, side by side. Negative values hang below the axis. */
export const BarListItem = memo(({ data, colors, x, width, height, calcYPosition }: Props) => {
  const barWidth = width / data.length;
  return (
    <G transform={`translate(${x} 0)`}>
      {data.map((value, position) => {
        const barHeight = calcYPosition(value) * height;
        return (
          <Rect
            // biome-ignore lint/suspicious/noArrayIndexKey: a value is known by its position only
            key={position}
            x={barWidth * (position + 0.1)}
            width={barWidth * 0.8}
            y={Math.min(-barHeight, 0)}
            height={Math.abs(barHeight)}
            fill={colors[position]}
          />
        );
      })}
    </G>
  );
});
