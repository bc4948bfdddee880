import { renderHook } from '@testing-library/react-native';
import { useTouch } from './useTouch';

test('a touch ends as a tap or with a speed, and with neither if something else takes it over', () => {
  const work = { onMove: jest.fn(), onEnd: jest.fn(), onTap: jest.fn() };
  const { result } = renderHook(() => useTouch(work));
  const at = (x: number, timestamp: number) =>
    ({ nativeEvent: { pageX: x, pageY: 0, locationX: x, locationY: 0, timestamp } }) as never;
  const move = (distance: number, end: 'onResponderRelease' | 'onResponderTerminate') => {
    jest.clearAllMocks();
    result.current.onResponderGrant?.(at(0, 1000));
    result.current.onResponderMove?.(at(distance, 1010));
    result.current[end]?.(at(distance, 1020));
    return { taps: work.onTap.mock.calls.length, speed: work.onEnd.mock.lastCall[0].x };
  };
  expect(move(5, 'onResponderRelease')).toEqual({ taps: 1, speed: 0 });
  expect(move(50, 'onResponderRelease')).toEqual({ taps: 0, speed: 3 });
  expect(move(5, 'onResponderTerminate')).toEqual({ taps: 0, speed: 0 });
  expect(move(50, 'onResponderTerminate')).toEqual({ taps: 0, speed: 0 });
});
