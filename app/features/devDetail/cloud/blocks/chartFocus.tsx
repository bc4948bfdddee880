import { createContext, type ReactNode, useContext, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, Text, View } from 'react-native';
import type { Measurable } from '#/components/chart/Chart';
import type { PieFocus } from '#/components/chart/Pie';
import { radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

type Shown = { type: string; focus: PieFocus; x: number; y: number };
type Area = { shown?: Shown; onFocus: (type: string, focus: PieFocus, chart: Measurable) => void };

const FocusContext = createContext<Area>({ onFocus: () => {} });

/** Returns the part of a chart that is in focus, and a function to set it. Only one chart of a page has the focus. */
export const useChartFocus = (chartType: string) => {
  const { shown, onFocus } = useContext(FocusContext);
  return {
    focus: shown?.type === chartType ? shown.focus : undefined,
    onFocus: (focus: PieFocus, chart: Measurable) => onFocus(chartType, focus, chart),
  };
};

const GAP = 10;

/** The label above the part in focus. It stays within the page. */
function FocusLabel({ shown, width }: { shown: Shown; width: number }) {
  const [size, setSize] = useState({ width: 0, height: 0 });
  const measure = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    if (layout.width !== size.width || layout.height !== size.height) setSize(layout);
  };
  const left = Math.max(0, Math.min(shown.x - size.width / 2, width - size.width));
  return (
    <View
      pointerEvents="none"
      onLayout={measure}
      style={[styles.label, { left, top: shown.y - size.height - GAP, opacity: size.width ? 1 : 0 }]}
    >
      <Text style={type.note}>{shown.focus.label}</Text>
    </View>
  );
}

/** The part of a page whose charts share one focus. A second press removes it. */
export function FocusArea({ children }: { children: ReactNode }) {
  const area = useRef<View>(null);
  const [shown, setShown] = useState<Shown>();
  const [width, setWidth] = useState(0);
  const onFocus: Area['onFocus'] = (chartType, focus, chart) => {
    if (shown?.type === chartType && shown.focus.index === focus.index) return setShown(undefined);
    if (!area.current) return;
    chart.measureLayout(area.current, (left, top) =>
      setShown({ type: chartType, focus, x: left + focus.x, y: top + focus.y }),
    );
  };
  return (
    <FocusContext.Provider value={{ shown, onFocus }}>
      <View
        ref={area}
        collapsable={false}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        style={styles.area}
      >
        {children}
        {shown ? <FocusLabel shown={shown} width={width} /> : null}
      </View>
    </FocusContext.Provider>
  );
}

const styles = StyleSheet.create({
  area: { gap: space.m },
  label: {
    position: 'absolute',
    paddingHorizontal: space.m,
    paddingVertical: space.s,
    borderRadius: radius.input,
    backgroundColor: Colors.bg3,
    ...shadow.raised,
  },
});
