import { memo } from 'react';
import { BarOverlapping } from './BarOverlapping';
import { type CalcY, type Plot, slotWidth } from './plot';

type Props = Plot & { data?: number[][]; colors: string[]; calcYPosition: CalcY };

/** A stacked bar for each item, always in the middle of its slot. */
export const BarOverlappingChart = memo(({ data = [], width = 0, height = 0, colors, calcYPosition }: Props) => {
  const step = slotWidth(width, data.length);
  return data.map((values, index) => (
    <BarOverlapping
      // biome-ignore lint/suspicious/noArrayIndexKey: an item is known by its slot only
      key={index}
      data={values}
      colors={colors}
      x1={(index + 0.1) * step}
      x2={(index + 0.9) * step}
      height={height}
      calcYPosition={calcYPosition}
    />
  ));
});
