import { renderHook } from '@testing-library/react-native';
import type { LayoutChangeEvent, ScrollView } from 'react-native';
import { useCentredScroll } from '../topology/useCentredScroll';
import { useTabStrip } from './useTabStrip';

const layoutAt = (x: number, width: number) =>
  ({ nativeEvent: { layout: { x, y: 0, width, height: width } } }) as LayoutChangeEvent;

test('a strip of tabs and a map stay where the user has scrolled them while another page covers them', () => {
  const scrollTo = jest.fn();
  const scrollView = { scrollTo } as unknown as ScrollView;
  const { result: tabs, rerender } = renderHook(({ tab }: { tab: string }) => useTabStrip(tab, 10), {
    initialProps: { tab: 'Settings' },
  });
  tabs.current.strip.current = scrollView;
  const { result: map } = renderHook(() => useCentredScroll(300));
  map.current.ref.current = scrollView;

  // In a browser, a covered page has no size.
  for (const [x, width] of [
    [400, 80],
    [0, 0],
    [400, 80],
  ] as const)
    tabs.current.noteOffset('Settings')(layoutAt(x, width));
  for (const width of [900, 0, 900]) map.current.onContentSizeChange(width);
  expect(scrollTo.mock.calls).toEqual([[{ x: 390 }], [{ x: 300, animated: false }]]);

  tabs.current.noteOffset('Devices')(layoutAt(100, 80));
  rerender({ tab: 'Devices' });
  expect(scrollTo).toHaveBeenLastCalledWith({ x: 90 });
});
