import { useEffect, useMemo, useRef, useState } from 'react';
import type { ScrollView, View } from 'react-native';
import { space } from '../theme';
import type { FaultyFields } from './fieldContext';

type Measured = Pick<View, 'measureInWindow'>;

/** The framework's types leave out these methods. */
type Scroll = ScrollView & Measured & { getInnerViewRef: () => Measured | null };

type VerticalSpan = { top: number; bottom: number };

/** Returns where the view begins and ends in the window. */
const spanOf = (view: Measured) =>
  new Promise<VerticalSpan>((resolve) =>
    view.measureInWindow((_left, top, _width, height) => resolve({ top, bottom: top + height })),
  );

/**
 * Returns a ref for a form's scroll view, and `faultyFields`, to which fields with an error are added. When its `show`
 * is called after a press on the main button, the form scrolls to the first of them.
 */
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
      const [frameSpan, contentSpan] = await Promise.all([spanOf(view), spanOf(content)]);
      const [firstField] = (await Promise.all([...fields].map(spanOf))).sort((a, b) => a.top - b.top);
      if (!firstField) return;
      const isInSight = firstField.top >= frameSpan.top && firstField.bottom <= frameSpan.bottom;
      if (!isInSight) view.scrollTo({ y: firstField.top - contentSpan.top - space.l });
    })();
  }, [presses]);
  return { scroll, faultyFields };
};
