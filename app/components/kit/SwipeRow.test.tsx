import { act, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import { Text } from 'react-native';
import { push } from './push.fixture';
import { SwipeRow, type SwipeRowRef } from './SwipeRow';

test('a row opens when it was pushed half of the way, and a short push after that leaves it closed', () => {
  jest.useFakeTimers();
  const row = createRef<SwipeRowRef>();
  const onMove = jest.fn();
  render(
    <SwipeRow ref={row} back={null} toLeft={150} onMove={onMove}>
      <Text>front</Text>
    </SwipeRow>,
  );
  const front = screen.getByText('front').parent?.parent?.props ?? {};
  push(front, { along: 'X', places: [-10, -60, -90] });
  expect(onMove.mock.calls.flat()).toEqual([-50, -80, -150]);
  act(() => row.current?.close());
  onMove.mockClear();
  push(front, { along: 'X', places: [-10] });
  expect(onMove.mock.calls.flat()).toEqual([0]);
  jest.useRealTimers();
});
