import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { push } from '#/components/kit/push.fixture';
import { pressRow, RowMenu } from './RowMenu';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each([
  ['closes an open menu', false],
  ['counts if the card with the menu has gone', true],
])('a press on a project %s', (_, isGone) => {
  const { unmount } = render(
    <RowMenu project={{ lnid: 'hotel' }}>
      <Text>Hotel</Text>
    </RowMenu>,
  );
  push(screen.getByText('Hotel').parent?.parent?.props ?? {}, { along: 'X', places: [-10, -60, -90] });
  if (isGone) unmount();
  jest.advanceTimersByTime(1000);
  const open = jest.fn();
  pressRow(open);
  expect(open).toHaveBeenCalledTimes(isGone ? 1 : 0);
});
