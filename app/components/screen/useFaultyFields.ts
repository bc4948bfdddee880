import { useEffect, useMemo, useRef, useState } from 'react';
import type { ScrollView, View } from 'react-native';
import { space } from '../theme';
import type { FaultyFields } from './fieldContext';

type Measured = Pick<View, 'measureInWindow'>;

/** The framework's types leave out these methods. */
type Scroll = ScrollView & Measured & { getInnerViewRef: () => Measured | null };

type VerticalSpan = { top: number; bottom: number };

const placeOf = (view: Measured) =>
  new Promise<VerticalSpan>((resolve) =>
    view.measureInWindow((_left, top, _width, height) => resolve({ top, bottom: top + height })),
  );

/** Scrolls a form to its first faulty field once its main button has been pressed. */
export const useFaultyFields = () => {
  const scroll = useRef<Scroll>(null);
  const fields = useRef(new Set<View>()).current;
  const [presses, setPresses] = useState(0);
  const faultyFields = useMemo(
    (): FaultyFields => ({
      add: (field) => {
        fields.add(field);
        return () => fields.delete(field);
      },
      // Scrolls after the next render, in which the form shows its errors.
      show: () => setPresses((count) => count + 1),
    }),
    [fields],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs after each press
  useEffect(() => {
    const view = scroll.current;
    const content = view?.getInnerViewRef();
    if (!presses || !fields.size || !view || !content) return;
    void (async () => {
      const [frame, whole] = await Promise.all([placeOf(view), placeOf(content)]);
      const [first] = (await Promise.all([...fields].map(placeOf))).sort((a, b) => a.top - b.top);
      const isSeen = first && first.top >= frame.top && first.bottom <= frame.bottom;
      if (first && !isSeen) view.scrollTo({ y: first.top - whole.top - space.l });
    })();
  }, [presses]);
  return { scroll, faultyFields };
};
