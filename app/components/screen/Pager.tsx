import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';

const SCROLL_END_MS = 80;
/** Scrolling ends this close to a page, as a share of its width. */
const TOLERANCE = 0.02;

type Props = {
  /** With less room, the pages are narrower. */
  width: number;
  page: number;
  onPage: (page: number) => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode[];
};

/**
 * Shows one of several pages side by side. When its owner changes `page`, it scrolls there; when the user swipes to
 * another page, `onPage` gets its index.
 */
export function Pager({ width: fullWidth, page, onPage, style, children }: Props) {
  const [room, setRoom] = useState(fullWidth);
  const width = Math.min(fullWidth, room);
  const view = useRef<ScrollView>(null);
  /** Never changes: another value would jump to its page without an animation. */
  const [startOffset] = useState({ x: page * width, y: 0 });
  /**
   * The visible page, and the width of the pages when it was scrolled to. `leftPage`: the one before, until the
   * scrolling has moved away from it.
   */
  const scrollState = useRef({ page: -1, width: 0, leftPage: -1 });
  const scrollEnd = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(scrollEnd.current), []);
  useLayoutEffect(() => {
    const isTurn = scrollState.current.width === width;
    if (isTurn && scrollState.current.page === page) return;
    clearTimeout(scrollEnd.current);
    scrollState.current = { page, width, leftPage: scrollState.current.page };
    view.current?.scrollTo({ x: page * width, animated: isTurn });
  }, [page, width]);
  const fitPages = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    // In a browser, a covered screen has no size, and its pages can't be scrolled.
    if (!layout.width) return;
    setRoom(layout.width);
    view.current?.scrollTo({ x: page * Math.min(fullWidth, layout.width), animated: false });
  };
  const noteScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    // Without a size, the pages are at the first one.
    if (!nativeEvent.layoutMeasurement.width) return;
    const scrolledPages = nativeEvent.contentOffset.x / width;
    if (Math.abs(scrolledPages - scrollState.current.leftPage) > TOLERANCE) scrollState.current.leftPage = -1;
    clearTimeout(scrollEnd.current);
    // On the way to a page, others pass by.
    scrollEnd.current = setTimeout(() => {
      const newPage = Math.round(scrolledPages);
      const isBetweenPages = Math.abs(scrolledPages - newPage) > TOLERANCE;
      if (isBetweenPages || [scrollState.current.page, scrollState.current.leftPage].includes(newPage)) return;
      scrollState.current.page = newPage;
      onPage(newPage);
    }, SCROLL_END_MS);
  };
  return (
    <ScrollView
      ref={view}
      horizontal
      pagingEnabled
      showsHorizontalScrollIndicator={false}
      contentOffset={startOffset}
      scrollEventThrottle={16}
      onLayout={fitPages}
      onScroll={noteScroll}
      style={[{ maxWidth: '100%' }, style]}
      contentContainerStyle={{ height: '100%' }}
    >
      {children.map((child, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a page is known by its place
        <View key={index} collapsable={false} aria-hidden={index !== page} style={{ width, height: '100%' }}>
          {child}
        </View>
      ))}
    </ScrollView>
  );
}
