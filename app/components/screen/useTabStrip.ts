import { useEffect, useRef } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';

/**
 * Scrolls a strip of tabs that is wider than the screen to the chosen tab. `marginBefore`: how much of the strip before
 * that tab stays in sight. Each tab needs `onLayout={noteOffset(tab)}`.
 */
export const useTabStrip = <V>(chosenTab: V, marginBefore: number) => {
  const strip = useRef<ScrollView>(null);
  const offsets = useRef(new Map<V, number>());
  const scrollTo = (offset = 0) => strip.current?.scrollTo({ x: offset - marginBefore });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a newly chosen tab is brought into view
  useEffect(() => scrollTo(offsets.current.get(chosenTab)), [chosenTab]);
  const noteOffset =
    (tab: V) =>
    ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
      offsets.current.set(tab, layout.x);
      if (tab === chosenTab) scrollTo(layout.x);
    };
  return { strip, noteOffset };
};
