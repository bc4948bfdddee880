import { act, renderHook } from '@testing-library/react-native';
import { useSearchBar } from './SearchBar';

test('the search bar hides while a long list is scrolled down, and returns on the way up', () => {
  const { result } = renderHook(() => useSearchBar(50));
  /** Scrolls to these offsets before the page is drawn again. */
  const scroll = (...offsets: number[]) => {
    const { onScroll } = result.current;
    act(() => {
      for (const y of offsets) {
        const nativeEvent = { contentOffset: { y }, contentSize: { height: 3000 }, layoutMeasurement: { height: 700 } };
        onScroll({ nativeEvent } as never);
      }
    });
    return result.current.isHidden;
  };
  expect([40, 90, 600, 570, 530].map((y) => scroll(y))).toEqual([false, true, true, true, false]);
  expect(scroll(700, 780)).toBe(true);
  // The list bounces beyond its end.
  expect([2200, 2400, 2300].map((y) => scroll(y))).toEqual([true, true, true]);
  // Another screen covers the list.
  const nativeEvent = { contentOffset: { y: 0 }, contentSize: { height: 0 }, layoutMeasurement: { height: 0 } };
  act(() => result.current.onScroll({ nativeEvent } as never));
  expect(result.current.isHidden).toBe(true);
});
