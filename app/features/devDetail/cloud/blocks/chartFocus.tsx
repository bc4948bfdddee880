import { createContext, type ReactNode, useContext, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Measurable } from '#/components/chart/Chart';
import type { PieFocus } from '#/components/chart/Pie';
import { whenVisible } from '#/components/kit/whenVisible';
import { radius, shadow, space, type } from '#/components/theme';
import { Colors } from '#/core/constants/Colors';

/** The part of a chart that is in focus, with its position on the page. */
type PageFocus = { type: string; focus: PieFocus; x: number; y: number };
type Area = { pageFocus?: PageFocus; onFocus: (type: string, focus: PieFocus, chart: Measurable) => void };

const FocusContext = createContext<Area>({ onFocus: () => {} });

/** Returns the part of a chart that is in focus, and a function to set it. Only one chart of a page has the focus. */
export const useChartFocus = (chartType: string) => {
  const { pageFocus, onFocus } = useContext(FocusContext);
  return {
    focus: pageFocus?.type === chartType ? pageFocus.focus : undefined,
    onFocus: (focus: PieFocus, chart: Measurable) => onFocus(chartType, focus, chart),
  };
};

const GAP = 10;

/** A label above the part of a chart that the user has pressed. It stays within the page. `width`: that of the page. */
function FocusLabel({ pageFocus, width }: { pageFocus: PageFocus; width: number }) {
  const [size, setSize] = useState({ width: 0, height: 0 });
  const measure = whenVisible((layout) => {
    if (layout.width !== size.width || layout.height !== size.height) setSize(layout);
  });
  const left = Math.max(0, Math.min(pageFocus.x - size.width / 2, width - size.width));
  return (
    <View
      pointerEvents="none"
      onLayout={measure}
      style={[styles.label, { left, top: pageFocus.y - size.height - GAP, opacity: size.width ? 1 : 0 }]}
    >
      <Text style={type.note}>{pageFocus.focus.label}</Text>
    </View>
  );
}

/**
 * The part of a page whose charts share one focus: a press on a part of a chart shows its label, and hides that of any
 * other. A second press on it hides it, too.
 */
export function FocusArea({ children }: { children: ReactNode }) {
  const area = useRef<View>(null);
  const [pageFocus, setPageFocus] = useState<PageFocus>();
  const [width, setWidth] = useState(0);
  const onFocus: Area['onFocus'] = (chartType, focus, chart) => {
    if (pageFocus?.type === chartType && pageFocus.focus.index === focus.index) return setPageFocus(undefined);
    if (!area.current) return;
    chart.measureLayout(area.current, (left, top) =>
      setPageFocus({ type: chartType, focus, x: left + focus.x, y: top + focus.y }),
    );
  };
  return (
    <FocusContext.Provider value={{ pageFocus, onFocus }}>
      <View
        ref={area}
        collapsable={false}
        onLayout={whenVisible((layout) => setWidth(layout.width))}
        style={styles.area}
      >
        {children}
        {pageFocus ? <FocusLabel pageFocus={pageFocus} width={width} /> : null}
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
