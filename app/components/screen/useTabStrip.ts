import { useEffect, useRef } from 'react';
import type { ScrollView } from 'react-native';
import { whenVisible } from '#/components/kit/whenVisible';
import { useIsInFront } from '#/core/inFront';

/**
 * Scrolls a strip of tabs that is wider than the screen to the chosen tab. `marginBefore`: how much of the strip before
 * that tab stays in sight. Each tab needs `onLayout={noteOffset(tab)}`.
 */
export const useTabStrip = <V>(chosenTab: V, marginBefore: number) => {
  const strip = useRef<ScrollView>(null);
  const offsets = useRef(new Map<V, number>());
  const shownTab = useRef<V>(undefined);
  const isInFront = useIsInFront();
  const scrollTo = (offset = 0) => strip.current?.scrollTo({ x: offset - marginBefore });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only a newly chosen tab is brought into view
  useEffect(() => {
    // A covered strip can't be scrolled. When the user returns, it stays where he has scrolled it.
    if (!isInFront || shownTab.current === chosenTab) return;
    shownTab.current = chosenTab;
    scrollTo(offsets.current.get(chosenTab));
  }, [chosenTab, isInFront]);
  const noteOffset = (tab: V) =>
    whenVisible(({ x }) => {
      if (offsets.current.get(tab) === x) return;
      offsets.current.set(tab, x);
      if (tab === chosenTab) scrollTo(x);
    });
  return { strip, noteOffset };
};
