import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { RefreshControl } from 'react-native';
import { Input } from './Input';
import { Row } from './Row';
import { Screen } from './Screen';

test('a page that saves takes nothing that would be lost when it closes', () => {
  const [type, press] = [jest.fn(), jest.fn()];
  const draw = (isLocked: boolean) => (
    <Screen isLocked={isLocked}>
      <Input value="Lobby" onChangeText={type} />
      <Row title="Hidden" onPress={press} />
    </Screen>
  );
  const use = () => {
    fireEvent.changeText(screen.getByDisplayValue('Lobby'), 'Lobby 2');
    fireEvent.press(screen.getByText('Hidden'));
  };
  const { rerender } = render(draw(true));
  use();
  expect([type, press].map(({ mock }) => mock.calls.length)).toEqual([0, 0]);
  rerender(draw(false));
  use();
  expect([type, press].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

test('the sign for reading anew shows only to who has pulled the page, until that is read', () => {
  jest.useFakeTimers();
  const draw = (refreshing: boolean) => <Screen refreshing={refreshing} onRefresh={() => {}} />;
  const sign = () => screen.UNSAFE_getByType(RefreshControl).props;
  const { rerender } = render(draw(false));
  const showsWhile = (refreshing: boolean) => {
    rerender(draw(refreshing));
    act(() => jest.advanceTimersByTime(1000));
    return sign().refreshing;
  };
  expect([showsWhile(true), showsWhile(false)]).toEqual([false, false]);
  act(() => sign().onRefresh());
  expect([sign().refreshing, showsWhile(true), showsWhile(false), showsWhile(true)]).toEqual([
    true,
    true,
    false,
    false,
  ]);
});
