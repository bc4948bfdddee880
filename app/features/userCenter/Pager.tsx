import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';

type Props = {
  width: number;
  page: number;
  onPage: (page: number) => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode[];
};

/** Pages side by side, turned by a swipe or by their owner. */
export function Pager({ width, page, onPage, style, children }: Props) {
  const view = useRef<ScrollView>(null);
  /** The page in sight, and the width that it was brought there with. */
  const seen = useRef({ page: -1, width: 0 });
  useLayoutEffect(() => {
    const isTurn = seen.current.width === width;
    if (isTurn && seen.current.page === page) return;
    seen.current = { page, width };
    view.current?.scrollTo({ x: page * width, animated: isTurn });
  }, [page, width]);
  return (
    <ScrollView
      ref={view}
      horizontal
      pagingEnabled
      showsHorizontalScrollIndicator={false}
      contentOffset={{ x: page * width, y: 0 }}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => {
        const at = nativeEvent.contentOffset.x / width;
        // On the way to a page nothing is decided yet.
        if (Math.abs(at - Math.round(at)) > 0.02 || Math.round(at) === seen.current.page) return;
        seen.current.page = Math.round(at);
        onPage(seen.current.page);
      }}
      style={style}
      contentContainerStyle={{ height: '100%' }}
    >
      {children.map((child, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a page is known by its place
        <View key={at} aria-hidden={at !== page} style={{ width, height: '100%' }}>
          {child}
        </View>
      ))}
    </ScrollView>
  );
}
