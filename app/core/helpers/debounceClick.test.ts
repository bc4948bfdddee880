import { debounceClick } from './debounceClick';

test('a second tap is ignored for a while, on any control', () => {
  jest.useFakeTimers();
  const [save, open] = [jest.fn(() => 'saved'), jest.fn()];
  expect(debounceClick(save)).toBe('saved');
  jest.advanceTimersByTime(999);
  expect([debounceClick(save), debounceClick(open, 10)]).toEqual([undefined, undefined]);
  jest.advanceTimersByTime(1);
  debounceClick(open);
  expect([save.mock.calls.length, open.mock.calls.length]).toEqual([1, 1]);
  jest.useRealTimers();
});
