/*
 * Marks one item over the plot's full height, with `xOffset` as a share of its slot.
 */
import { memo } from 'react';
import { Line } from 'react-native-svg';
import { type Plot, slotWidth } from './plot';

type Props = Plot & { data?: unknown[]; index: number };

/** A vertical line at the chosen item. */
export const FocusLine = memo(({ data = [], index, width = 0, height = 0, xOffset = 0 }: Props) => {
  const x = slotWidth(width, data.length) * (index + xOffset);
  // Chart puts the origin at the plot's bottom, so upwards is negative.
  return <Line x1={x} y1={0} x2={x} y2={-height} stroke="rgba(0,0,0,0.4)" />;
});
