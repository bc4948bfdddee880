import { Children, cloneElement, isValidElement, memo, type ReactElement, type ReactNode, useRef } from 'react';
import type { GestureResponderEvent, View } from 'react-native';
import Svg, { G } from 'react-native-svg';
import type { Speech } from './figures';
import { margins, type Plot, plotSize, slotWidth, touchedIndex } from './plot';
import { Spoken } from './Spoken';

export type Measurable = Pick<View, 'measureLayout'>;

export type ChartFocus = {
  /** The touched point, on the chart. */
  x: number;
  y: number;
  index: number;
  label: ReactNode;
  labelElement: ReactElement | null;
};

type Props<T> = {
  width: number;
  height: number;
  /** The items that a touch can choose. */
  data?: T[];
  /** How far lines, ticks and the focus stand from the left edge of their slot, as a share of its width. */
  xOffset?: number;
  onFocus?: (focus: ChartFocus, chart: Measurable) => void;
  renderLabel?: (item: T, index: number) => ReactNode;
  renderLabelElement?: (item: T, index: number) => ReactElement | null;
  /** Used if `speech` has no text. */
  accessibilityLabel?: string;
  /** One moment for each item of `data`. */
  speech?: Speech;
  children?: ReactNode;
};

const claim = () => true;

/**
 * Draws the axes and series that are its children, and tells `onFocus` which item of `data` the user touches or chooses
 * with a screen reader.
 */
function ChartSurface<T>(props: Props<T>) {
  const { width, height, data, xOffset = 0, onFocus, renderLabel, renderLabelElement } = props;
  const { accessibilityLabel = '', speech = { text: '', moments: [] } } = props;
  const surface = useRef<View>(null);

  const plot = { ...plotSize(width, height), xOffset };
  const focus = (index: number, x: number, y: number) => {
    const item = data?.[index];
    if (item === undefined || !onFocus || !surface.current) return;
    const label = renderLabel?.(item, index) ?? null;
    onFocus({ x, y, index, label, labelElement: renderLabelElement?.(item, index) ?? null }, surface.current);
  };
  const focusTouched = ({ nativeEvent: { locationX: x, locationY: y } }: GestureResponderEvent) => {
    if (data?.length) focus(touchedIndex(x, width, data.length), x, y);
  };
  const focusSlot = (index: number) => {
    const offset = (index + xOffset) * slotWidth(plot.width, data?.length ?? 0);
    focus(index, margins.left + offset, margins.top);
  };

  return (
    <Spoken
      ref={surface}
      collapsable={false}
      speech={{ ...speech, text: speech.text || accessibilityLabel }}
      onMoment={focusSlot}
      onStartShouldSetResponder={claim}
      onResponderGrant={focusTouched}
      onResponderMove={focusTouched}
      style={{ width, height }}
    >
      <Svg width={width} height={height} pointerEvents="none">
        <G transform={`translate(${margins.left} ${height - margins.bottom})`}>
          {Children.map(props.children, (child) => isValidElement<Plot>(child) && cloneElement(child, plot))}
        </G>
      </Svg>
    </Spoken>
  );
}

/** Gives its axes and series their size, and reports the item under the finger. */
export const Chart = memo(ChartSurface) as typeof ChartSurface;
