import { Fragment, memo } from 'react';
import { G, Line, Text } from 'react-native-svg';
import { AXIS_COLOR, tickText } from './axisStyle';
import { type LabelChoice, type Plot, slotWidth, thinLabels } from './plot';

type Props<L> = Plot & LabelChoice<L>;

/**
 * Draws the axis below the plot, with a tick and a label in each slot. Labels for which there is no room are left out.
 * An axis without labels has one tick, at its left end.
 */
function Axis<L>({ width = 0, xOffset = 0, ...labels }: Props<L>) {
  const step = slotWidth(width, labels.data?.length ?? 0);
  return (
    <G stroke={AXIS_COLOR} strokeWidth={1}>
      <Line x1={0} y1={0} x2={width} y2={0} />
      {labels.data ? null : <Line x1={0} y1={0} x2={0} y2={5} />}
      {thinLabels(labels, step).map(({ index, text }) => {
        const x = (index + xOffset) * step;
        return (
          <Fragment key={index}>
            <Line x1={x} y1={0} x2={x} y2={5} />
            <Text {...tickText} stroke="none" x={x} y={15} textAnchor="middle">
              {text}
            </Text>
          </Fragment>
        );
      })}
    </G>
  );
}

export const XAxis = memo(Axis) as typeof Axis;
