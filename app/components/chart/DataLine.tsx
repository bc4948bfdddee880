import { memo } from 'react';
import { Circle, Polygon, Polyline } from 'react-native-svg';
import { type CalcY, linePoints, type Plot, slotWidth } from './plot';

type Props<T> = Plot & { data?: T[]; color: string; fillColor?: string; calcYPosition: CalcY<T> };

/** Draws a line through the values of the items, and fills the area below it with `fillColor`. */
function Curve<T>({ data = [], color, fillColor, calcYPosition, ...plot }: Props<T>) {
  if (!data.length) return null;
  const points = linePoints(data, calcYPosition, plot);
  const text = points.map(({ x, y }) => `${x},${y}`).join(' ');
  const end = slotWidth(plot.width ?? 0, data.length) * (data.length - 1);
  return (
    <>
      {points.map(({ x, y }) => (
        <Circle key={x} cx={x} cy={y} r={1} fill="none" stroke={color} />
      ))}
      <Polyline points={text} fill="none" stroke={color} />
      {fillColor ? <Polygon points={`0,0 ${text} ${end},0`} fill={fillColor} /> : null}
    </>
  );
}

/** A line through one point for each item; `calcYPosition` gets the whole item. */
export const DataLine = memo(Curve) as typeof Curve;
