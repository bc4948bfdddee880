import { act, renderHook } from '@testing-library/react-native';
import { useCountdown } from './useCountdown';

beforeAll(() => void jest.useFakeTimers());
afterAll(() => void jest.useRealTimers());

test.each([
  ['the phone is awake', 0, 30],
  ['the phone has slept for 20 seconds', 20, 10],
  ['somebody has set the phone’s clock back', -3600, 30],
])('counts down while %s', (_, clockChange, expectedSeconds) => {
  const onEnd = jest.fn();
  const { result } = renderHook(() => useCountdown(60, onEnd));
  act(() => result.current.start());
  expect(result.current.secondsLeft).toBe(60);
  jest.setSystemTime(Date.now() + clockChange * 1000);
  act(() => jest.advanceTimersByTime(30000));
  expect([result.current.secondsLeft, onEnd.mock.calls.length]).toEqual([expectedSeconds, 0]);
  act(() => jest.advanceTimersByTime(30000));
  expect([result.current.secondsLeft, onEnd.mock.calls.length]).toEqual([0, 1]);
});
