import { FlashList, type FlashListProps, type FlashListRef, type ListRenderItem } from '@shopify/flash-list';
import { RVLayoutManager } from '@shopify/flash-list/dist/recyclerview/layout-managers/LayoutManager';
import { RecyclerViewManager } from '@shopify/flash-list/dist/recyclerview/RecyclerViewManager';
import { type Ref, useMemo, useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, Platform, StyleSheet } from 'react-native';
import { useInsets } from './useInsets';
import { usePull } from './usePull';

// When a list gets shorter, the library still asks for the places of rows that are gone, and fails altogether
// (Shopify/flash-list#2291 and #2440). It measures anew in a moment, so any place will do.
const { getLayout } = RVLayoutManager.prototype;
RVLayoutManager.prototype.getLayout = function (index) {
  return index < this.getLayoutCount() ? getLayout.call(this, index) : { x: 0, y: 0, width: 0, height: 0 };
};

// In a browser, a covered screen has no size. Its list keeps the last sizes, and so its place.
const { updateLayoutParams, modifyChildrenLayout } = RecyclerViewManager.prototype;
RecyclerViewManager.prototype.updateLayoutParams = function (window, offset) {
  if (window.width || !this.hasLayout()) updateLayoutParams.call(this, window, offset);
};
RecyclerViewManager.prototype.modifyChildrenLayout = function (rows, count) {
  const measuredRows = rows.filter(({ dimensions }) => dimensions.width);
  return modifyChildrenLayout.call(this, measuredRows, count);
};

// A browser takes the list's own scrolling to a search's first match for a drag, which would end the typing.
const keyboardDismissMode = Platform.OS === 'web' ? 'none' : 'on-drag';

const AT_TOP_DISTANCE = 40;

type Props<T> = FlashListProps<T> & { ref?: Ref<FlashListRef<T>>; renderItem: ListRenderItem<T> };

/**
 * A list of thousands of rows that draws only the visible ones. When new rows come in above, the visible ones stay
 * where they are, except at the top of the list.
 */
export function LongList<T>({ renderItem, contentContainerStyle, onScroll, ...list }: Props<T>) {
  const [isAtTop, setAtTop] = useState(true);
  const noteScroll = (event: NativeSyntheticEvent<NativeScrollEvent>) => {
    setAtTop(event.nativeEvent.contentOffset.y < AT_TOP_DISTANCE);
    onScroll?.(event);
  };
  const pull = usePull(list.refreshing, list.onRefresh);
  const { bottom } = useInsets();
  const content = useMemo(() => {
    const { paddingBottom, ...style } = StyleSheet.flatten(contentContainerStyle) ?? {};
    // The phone's own buttons would cover the last row.
    const callersPadding = Number(paddingBottom ?? style.paddingVertical ?? style.padding ?? 0);
    return { ...style, paddingBottom: callersPadding + bottom };
  }, [contentContainerStyle, bottom]);
  // When the list gets shorter, the library may still draw rows that are gone.
  const row = useMemo<ListRenderItem<T>>(
    () => (info) => (info.item === undefined ? null : renderItem(info)),
    [renderItem],
  );
  return (
    <FlashList
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode={keyboardDismissMode}
      maintainVisibleContentPosition={{ disabled: isAtTop }}
      {...list}
      {...pull}
      contentContainerStyle={content}
      renderItem={row}
      onScroll={noteScroll}
    />
  );
}
