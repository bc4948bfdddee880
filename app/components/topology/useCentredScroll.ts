import { useRef } from 'react';
import type { ScrollView } from 'react-native';

/**
 * Returns what a horizontal `ScrollView` needs to begin with the middle of a map that is wider than its view. When the
 * user returns from another page, the map stays where he has scrolled it.
 */
export const useCentredScroll = (viewWidth: number) => {
  const ref = useRef<ScrollView>(null);
  const lastWidth = useRef(0);
  const onContentSizeChange = (width: number) => {
    // In a browser, the map of a covered page has no width.
    if (!width || width === lastWidth.current) return;
    lastWidth.current = width;
    ref.current?.scrollTo({ x: (width - viewWidth) / 2, animated: false });
  };
  return { ref, onContentSizeChange };
};
