import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Text } from 'react-native';
import { Press } from './Press';

const PRESS_X = 300;
const chosenTools: string[] = [];

/** "All tools" opens a sheet with "Reset" above it. */
function Page() {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Press onPress={() => setOpen(true)}>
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

const pressAt = (name: string, pageX: number) =>
  fireEvent.press(screen.getByText(name), { nativeEvent: { timestamp: Date.now(), pageX, pageY: 700 } });

test.each([
  ['a double press', 150, 100, []],
  ['an impatient second press, once the sheet has slid up', 600, PRESS_X, []],
  ['a press elsewhere on the sheet', 600, 100, ['Reset']],
  ['a press at the same place, after a look at the sheet', 900, PRESS_X, ['Reset']],
])('%s', (_, pauseMs, pageX, expectedTools) => {
  chosenTools.length = 0;
  render(<Page />);
  act(() => jest.advanceTimersByTime(5000));
  pressAt('All tools', PRESS_X);
  act(() => jest.advanceTimersByTime(pauseMs));
  pressAt('Reset', pageX);
  expect(chosenTools).toEqual(expectedTools);
});
