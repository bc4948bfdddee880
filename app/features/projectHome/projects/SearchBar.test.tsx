import { act, renderHook } from '@testing-library/react-native';
import { useSearchBar } from './SearchBar';

test('the search bar hides while a long list is scrolled down, and returns on the way up', () => {
  const { result } = renderHook(() => useSearchBar(50));
  const scroll = (y: number) => {
    const nativeEvent = { contentOffset: { y }, contentSize: { height: 3000 }, layoutMeasurement: { height: 700 } };
    act(() => result.current.onScroll({ nativeEvent } as never));
    return result.current.isHidden;
  };
  expect([40, 90, 600, 570, 530].map(scroll)).toEqual([false, true, true, true, false]);
  // The list bounces beyond its end.
  expect([2200, 2400, 2300].map(scroll)).toEqual([true, true, true]);
});
