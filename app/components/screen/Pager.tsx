import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';

const SCROLL_END_MS = 80;

type Props = {
  /** With less room, the pages are narrower. */
  width: number;
  page: number;
  onPage: (page: number) => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode[];
};

/** Pages side by side, turned by a swipe or by their owner. */
export function Pager({ width: wanted, page, onPage, style, children }: Props) {
  const [room, setRoom] = useState(wanted);
  const width = Math.min(wanted, room);
  const view = useRef<ScrollView>(null);
  /** Never changes: another value would jump to its page without an animation. */
  const [start] = useState({ x: page * width, y: 0 });
  /** The visible page, and the width of the pages when it was scrolled to. */
  const seen = useRef({ page: -1, width: 0 });
  const scrollEnd = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(scrollEnd.current), []);
  useLayoutEffect(() => {
    const isTurn = seen.current.width === width;
    if (isTurn && seen.current.page === page) return;
    clearTimeout(scrollEnd.current);
    seen.current = { page, width };
    view.current?.scrollTo({ x: page * width, animated: isTurn });
  }, [page, width]);
  return (
    <ScrollView
      ref={view}
      horizontal
      pagingEnabled
      showsHorizontalScrollIndicator={false}
      contentOffset={start}
      scrollEventThrottle={16}
      onLayout={({ nativeEvent }) => {
        const { width: now } = nativeEvent.layout;
        // In a browser, a covered screen has no size, and its pages can't be scrolled.
        if (!now) return;
        setRoom(now);
        view.current?.scrollTo({ x: page * Math.min(wanted, now), animated: false });
      }}
      onScroll={({ nativeEvent }) => {
        // Without a size, the pages are at the first one.
        if (!nativeEvent.layoutMeasurement.width) return;
        const index = nativeEvent.contentOffset.x / width;
        clearTimeout(scrollEnd.current);
        // On the way to a page, others pass by.
        scrollEnd.current = setTimeout(() => {
          const now = Math.round(index);
          if (Math.abs(index - now) > 0.02 || now === seen.current.page) return;
          seen.current.page = now;
          onPage(now);
        }, SCROLL_END_MS);
      }}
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
