import { Children, cloneElement, isValidElement, memo, type ReactElement, type ReactNode, useRef } from 'react';
import { type GestureResponderEvent, View } from 'react-native';
import Svg, { G } from 'react-native-svg';
import { margins, type Plot, plotSize, touchedIndex } from './plot';

export type Measurable = Pick<View, 'measureLayout'>;

export type ChartFocus = {
  /** Where the finger is, on the chart. */
  x: number;
  y: number;
  index: number;
  label: ReactNode;
  labelElement: ReactElement | null;
};

type Props<T> = {
  width: number;
  height: number;
  /** Among these a touch chooses. */
  data?: T[];
  /** By what share of a slot lines, ticks and the focus stand to the right of the slot's left edge. */
  xOffset?: number;
  onFocus?: (focus: ChartFocus, chart: Measurable) => void;
  renderLabel?: (item: T, index: number) => ReactNode;
  renderLabelElement?: (item: T, index: number) => ReactElement | null;
  accessibilityLabel?: string;
  children?: ReactNode;
};

const claim = () => true;

function ChartSurface<T>(props: Props<T>) {
  const { width, height, data, xOffset = 0, onFocus, renderLabel, renderLabelElement, accessibilityLabel } = props;
  const surface = useRef<View>(null);

  const touch = ({ nativeEvent: { locationX: x, locationY: y } }: GestureResponderEvent) => {
    if (!data?.length || !onFocus || !surface.current) return;
    const index = touchedIndex(x, width, data.length);
    const item = data[index] as T;
    const label = renderLabel?.(item, index) ?? null;
    onFocus({ x, y, index, label, labelElement: renderLabelElement?.(item, index) ?? null }, surface.current);
  };

  const plot: Plot = { ...plotSize(width, height), xOffset };
  return (
    <View
      ref={surface}
      collapsable={false}
      role="img"
      aria-label={accessibilityLabel}
      onStartShouldSetResponder={claim}
      onResponderGrant={touch}
      onResponderMove={touch}
      style={{ width, height }}
    >
      <Svg width={width} height={height} pointerEvents="none">
        <G transform={`translate(${margins.left} ${height - margins.bottom})`}>
          {Children.map(props.children, (child) => isValidElement<Plot>(child) && cloneElement(child, plot))}
        </G>
      </Svg>
    </View>
  );
}

/** Holds axes and series, gives them their size, and tells which item a finger is on. */
export const Chart = memo(ChartSurface) as typeof ChartSurface;
