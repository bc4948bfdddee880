import { Fragment, memo } from 'react';
import { G, Line, Text } from 'react-native-svg';
import { textWidth } from '../textWidth';
import { AXIS_COLOR, tickText, titleText } from './axisStyle';
import { type LabelChoice, margins, type Plot, thinLabels } from './plot';

type Props<L> = Plot & LabelChoice<L> & { position?: 'left' | 'right'; title?: string };

/** Returns the x of the title's middle: above its axis, but within the drawing. */
const middleOf = (title: string, width: number, isLeft: boolean) => {
  const besideAxis = Math.min(Math.max(width - 290, -24), 0);
  const halfTitle = textWidth(title, titleText) / 2 + 2;
  return isLeft ? Math.max(besideAxis, halfTitle - margins.left) : Math.min(besideAxis, margins.right - halfTitle);
};

/**
 * Draws the axis at the left or right edge of the plot, with its labels beside it and its title above. An axis without
 * labels has one tick, at its lower end.
 */
function Axis<L>({ width = 0, height = 0, position = 'left', title, ...labels }: Props<L>) {
  const count = labels.data?.length ?? 0;
  const step = count > 1 ? height / (count - 1) : height;
  const isLeft = position === 'left';
  const tick = isLeft ? -5 : 5;
  return (
    <G stroke={AXIS_COLOR} strokeWidth={1} transform={`translate(${isLeft ? 0 : width} 0)`}>
      <Line x1={0} y1={0} x2={0} y2={-height} />
      {labels.data ? null : <Line x1={0} y1={0} x2={tick} y2={0} />}
      {thinLabels(labels, step).map(({ index, text }) => (
        <Fragment key={index}>
          <Line x1={0} y1={-index * step} x2={tick} y2={-index * step} />
          <Text
            {...tickText}
            stroke="none"
            x={isLeft ? -5 : 7}
            y={-index * step + 4}
            textAnchor={isLeft ? 'end' : 'start'}
          >
            {text}
          </Text>
        </Fragment>
      ))}
      {title ? (
        <Text
          {...titleText}
          stroke="none"
          x={labels.data ? middleOf(title, width, isLeft) : 10}
          y={-height - 8}
          textAnchor="middle"
        >
          {title}
        </Text>
      ) : null}
    </G>
  );
}

export const YAxis = memo(Axis) as typeof Axis;
