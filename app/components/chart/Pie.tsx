import { Children, isValidElement, memo, type ReactNode, useRef } from 'react';
import { type GestureResponderEvent, type StyleProp, View, type ViewStyle } from 'react-native';
import Svg, { G, Path } from 'react-native-svg';
import { numberText, withUnit } from '#/core/text/I18n';
import { labelled } from '#/core/text/phrases';
import { CHART_FONT } from './axisStyle';
import type { Measurable } from './Chart';
import { sharesOf, sliceAnchor, sliceAt, slicePath } from './slices';

type ValueProps = {
  value: number;
  color: string;
  /** The slice's label, as text. */
  children?: ReactNode;
};

export type PieFocus = { index: number; x: number; y: number; label: string };

type Props = {
  iRadius?: number;
  rRadius?: number;
  focusIRadis?: number;
  focusRRadius?: number;
  /** The slice that stands out. */
  focus?: { index?: number } | null;
  /** `x` and `y`: where a label for the slice belongs, on the chart. */
  onFocus?: (focus: PieFocus, pie: Measurable) => void;
  /** Drawn in the middle of the ring. */
  addons?: ReactNode;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** Describes one slice; `Pie` draws it. */
const Value = (_props: ValueProps) => null;

const textOf = (label: ReactNode) => Children.toArray(label).join('');

/** Draws a ring with a slice for each value, and tells `onFocus` which slice the user presses. */
const Donut = memo((props: Props) => {
  const { iRadius = 35, rRadius = 45, focusIRadis = 35, focusRRadius = 50, focus, onFocus, addons, style } = props;
  const surface = useRef<View>(null);
  const centre = Math.max(rRadius, focusRRadius);
  const usualRing = { inner: iRadius, outer: rRadius };
  const focusedRing = { inner: focusIRadis, outer: focusRRadius };

  const values = Children.toArray(props.children)
    .filter((child) => isValidElement<ValueProps>(child))
    .map((child) => child.props)
    .filter(({ value }) => value);
  const slices = sharesOf(values.map(({ value }) => value)).map((slice, index) => {
    const { value, color, children } = values[index] as ValueProps;
    const label = labelled(textOf(children), `${numberText(value)} (${withUnit(100 * slice.share, '%', 2)})`);
    return { ...slice, color, label };
  });
  const press = ({ nativeEvent: { locationX, locationY } }: GestureResponderEvent) => {
    const touchedRing = { inner: iRadius, outer: focusRRadius };
    const index = sliceAt(slices, touchedRing, locationX - centre, locationY - centre);
    const slice = slices[index];
    if (!slice || !surface.current) return;
    onFocus?.({ index, ...sliceAnchor(slice, focusedRing, centre), label: slice.label }, surface.current);
  };

  return (
    <View
      ref={surface}
      collapsable={false}
      role="img"
      aria-label={slices.map(({ label }) => label).join(', ')}
      onStartShouldSetResponder={() => !!onFocus}
      onResponderRelease={press}
      style={[{ width: 2 * centre, height: 2 * centre }, style]}
    >
      <Svg width={2 * centre} height={2 * centre} pointerEvents="none">
        <G transform={`translate(${centre} ${centre})`}>
          {slices.map((slice, index) => (
            <Path
              key={slice.start}
              d={slicePath(slice, index === focus?.index ? focusedRing : usualRing)}
              fill={slice.color}
            />
          ))}
          <G fontFamily={CHART_FONT}>{addons}</G>
        </G>
      </Svg>
    </View>
  );
});

/** A ring of `Pie.Value`s. Its owner keeps which slice is in focus. */
export const Pie = Object.assign(Donut, { Value });
