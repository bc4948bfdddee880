import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ScrollView, Text } from 'react-native';
import { Pager } from './Pager';

test('a page that is turned to while another screen covers it is in place when the user comes back', () => {
  const pager = (page: number) => (
    <Pager width={100} page={page} onPage={jest.fn()}>
      {['one', 'two'].map((text) => (
        <Text key={text}>{text}</Text>
      ))}
    </Pager>
  );
  const { rerender } = render(pager(0));
  const view = screen.UNSAFE_getByType(ScrollView);
  const getSize = (width: number) => fireEvent(view, 'layout', { nativeEvent: { layout: { width, height: width } } });
  getSize(0);
  rerender(pager(1));
  const turn = jest.mocked(view.instance.scrollTo).mockClear();
  getSize(100);
  expect(turn).toHaveBeenCalledWith({ x: 100, animated: false });
});

test('a page is reported once the scrolling has ended, not while it passes by', () => {
  jest.useFakeTimers();
  const onPage = jest.fn();
  const pager = (page: number) => (
    <Pager width={100} page={page} onPage={onPage}>
      {['one', 'two', 'three'].map((text) => (
        <Text key={text}>{text}</Text>
      ))}
    </Pager>
  );
  let width = 100;
  const moveOver = (...places: number[]) => {
    for (const x of places) {
      const nativeEvent = { contentOffset: { x, y: 0 }, layoutMeasurement: { width, height: 100 } };
      fireEvent.scroll(screen.UNSAFE_getByType(ScrollView), { nativeEvent });
      act(() => jest.advanceTimersByTime(16));
    }
    act(() => jest.advanceTimersByTime(500));
  };
  render(pager(2));
  screen.rerender(pager(0));
  moveOver(199, 150, 100, 50, 0);
  expect(onPage).not.toHaveBeenCalled();

  moveOver(50, 99.5);
  expect(onPage.mock.calls).toEqual([[1]]);

  // On a slow phone a turn may take long to begin.
  screen.rerender(pager(1));
  screen.rerender(pager(2));
  moveOver(100.5);
  moveOver(150, 200);
  expect(onPage).toHaveBeenCalledTimes(1);
  moveOver(150, 100);
  expect(onPage).toHaveBeenLastCalledWith(1);

  // Another screen covers them.
  width = 0;
  moveOver(0);
  expect(onPage).toHaveBeenCalledTimes(2);
});
