import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Text } from 'react-native';
import { Press } from './Press';

const PRESS_X = 300;
const chosenTools: string[] = [];

/** "All tools" opens a sheet with "Reset" above it, `delay` later. */
function Page({ delay }: { delay?: number }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Press onPress={() => (delay ? setTimeout(() => setOpen(true), delay) : setOpen(true))}>
        <Text>All tools</Text>
      </Press>
      {isOpen ? (
        <Press onPress={() => chosenTools.push('Reset')}>
          <Text>Reset</Text>
        </Press>
      ) : null}
    </>
  );
}

beforeAll(() => void jest.useFakeTimers());
afterAll(() => void jest.useRealTimers());

const openPage = (delay?: number) => {
  chosenTools.length = 0;
  render(<Page delay={delay} />);
  act(() => jest.advanceTimersByTime(5000));
};

const pressAt = (name: string, pageX: number) =>
  fireEvent.press(screen.getByText(name), { nativeEvent: { timestamp: Date.now(), pageX, pageY: 700 } });

test.each([
  ['a double press', [150], 100, []],
  ['three quick presses', [150, 150], PRESS_X, []],
  ['an impatient second press, once the sheet has slid up', [430], PRESS_X, []],
  ['a press elsewhere on the sheet', [430], 100, ['Reset']],
  ['a press at the same place, after a look at the sheet', [550], PRESS_X, ['Reset']],
])('%s', (_, pauses, pageX, expectedTools) => {
  openPage();
  pressAt('All tools', PRESS_X);
  for (const pauseMs of pauses) {
    act(() => jest.advanceTimersByTime(pauseMs));
    pressAt('Reset', pageX);
  }
  expect(chosenTools).toEqual(expectedTools);
});

test('a finger’s press counts right after one by a key, which a phone dates by another clock', () => {
  openPage();
  fireEvent.press(screen.getByText('All tools'), { timeStamp: Date.now() });
  fireEvent.press(screen.getByText('Reset'), { nativeEvent: { timestamp: 60000, pageX: PRESS_X, pageY: 700 } });
  expect(chosenTools).toEqual(['Reset']);
});

test('a press counts on what has appeared while the phone slept, which stops the clock of fingers', () => {
  const hour = 3600000;
  openPage(hour);
  pressAt('All tools', PRESS_X);
  act(() => jest.advanceTimersByTime(hour));
  act(() => jest.advanceTimersByTime(1000));
  const timestamp = Date.now() - hour;
  fireEvent.press(screen.getByText('Reset'), { nativeEvent: { timestamp, pageX: PRESS_X, pageY: 700 } });
  expect(chosenTools).toEqual(['Reset']);
});

test('a press right after the answer doesn’t count, though a busy phone has handled the one before late', () => {
  openPage();
  pressAt('All tools', PRESS_X);
  openPage();
  const timestamp = Date.now() - 600;
  fireEvent.press(screen.getByText('All tools'), { nativeEvent: { timestamp, pageX: PRESS_X, pageY: 700 } });
  act(() => jest.advanceTimersByTime(100));
  pressAt('Reset', 100);
  expect(chosenTools).toEqual([]);
});

test.each([true, false])('a press counts while the phone is busy after its answer, timers first: %s', (runsTimers) => {
  openPage();
  pressAt('All tools', PRESS_X);
  // Only the frame is drawn.
  act(() => jest.advanceTimersToNextTimer());
  jest.setSystemTime(Date.now() + 600);
  const nativeEvent = { timestamp: Date.now(), pageX: 100, pageY: 700 };
  jest.setSystemTime(Date.now() + 400);
  if (runsTimers) act(() => jest.runOnlyPendingTimers());
  fireEvent.press(screen.getByText('Reset'), { nativeEvent });
  expect(chosenTools).toEqual(['Reset']);
});
