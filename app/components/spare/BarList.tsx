import { memo } from 'react';
import { type CalcY, type Plot, slotWidth } from '../chart/plot';
import { BarListItem } from './BarListItem';

type Props = Plot & { data?: number[][]; colors: string[]; calcYPosition: CalcY };

/** A group of bars for each item. */
export const BarList = memo(({ data = [], width = 0, height = 0, colors, calcYPosition }: Props) => {
  const step = slotWidth(width, data.length);
  return data.map((values, index) => (
    <BarListItem
      // biome-ignore lint/suspicious/noArrayIndexKey: an item is known by its slot only
      key={index}
      data={values}
      colors={colors}
      x={index * step}
      width={step}
      height={height}
      calcYPosition={calcYPosition}
    />
  ));
});
