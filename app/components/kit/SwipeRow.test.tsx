import { act, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { Text } from 'react-native';
import { push } from './push.fixture';
import { SwipeRow, type SwipeRowRef } from './SwipeRow';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const front = () => screen.getByText('front').parent?.parent?.props ?? {};

test('a row opens when it was pushed half of the way, and a short push after that leaves it closed', () => {
  const row = createRef<SwipeRowRef>();
  const onMove = jest.fn();
  render(
    <SwipeRow ref={row} back={null} toLeft={150} onMove={onMove}>
      <Text>front</Text>
    </SwipeRow>,
  );
  push(front(), { along: 'X', places: [-10, -60, -90] });
  expect(onMove.mock.calls.flat()).toEqual([-50, -80, -150]);
  act(() => row.current?.close());
  onMove.mockClear();
  push(front(), { along: 'X', places: [-10] });
  expect(onMove.mock.calls.flat()).toEqual([0]);
});

test('a row shows that it can be opened, but not to a user who has opened it', () => {
  const onMove = jest.fn();
  const row = (
    <SwipeRow back={null} toLeft={150} preview={-40} onMove={onMove}>
      <Text>front</Text>
    </SwipeRow>
  );
  const { unmount } = render(row);
  act(() => jest.advanceTimersByTime(4000));
  expect(onMove.mock.calls.flat()).toEqual([-40, 0]);
  unmount();
  render(row);
  push(front(), { along: 'X', places: [-10, -60, -90] });
  act(() => jest.advanceTimersByTime(4000));
  expect(onMove).toHaveBeenLastCalledWith(-150);
});
