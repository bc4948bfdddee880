import { useEffect, useRef } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';

/**
 * Scrolls a strip of tabs that is wider than the screen to the chosen tab. `before`: how much of the strip before that tab
 * stays in sight.
 */
export const useTabStrip = <V>(chosen: V, before: number) => {
  const strip = useRef<ScrollView>(null);
  const places = useRef(new Map<V, number>());
  const show = (x = 0) => strip.current?.scrollTo({ x: x - before });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a newly chosen tab is brought into view
  useEffect(() => show(places.current.get(chosen)), [chosen]);
  const place =
    (tab: V) =>
    ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
      places.current.set(tab, layout.x);
      if (tab === chosen) show(layout.x);
    };
  return { strip, place };
};
