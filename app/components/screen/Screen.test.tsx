import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { RefreshControl, ScrollView, Text } from 'react-native';
import { Button } from '../kit/Button';
import { space } from '../theme';
import { Field } from './Field';
import { Input } from './Input';
import { Notice } from './Notice';
import { Row } from './Row';
import { Screen } from './Screen';

test('a page that is saving ignores changes, which would be lost when it closes', () => {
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

test('a user who may only look reads everything, but changes nothing', () => {
  const [type, press, look] = [jest.fn(), jest.fn(), jest.fn()];
  render(
    <Screen isReadOnly>
      <Input accessibilityLabel="Password" value="Lobby-2026" onChangeText={type} secureTextEntry />
      <Row title="Country" onPress={press} />
      <Row title="More" unfolded={false} onPress={look} />
      <Row title="Devices" onlyShows onPress={look} />
      <Notice text="Not read" action="Try again" onlyShows onAction={look} />
    </Screen>,
  );
  const password = () => screen.getByDisplayValue('Lobby-2026').props;
  fireEvent.changeText(screen.getByDisplayValue('Lobby-2026'), 'Lobby-2027');
  fireEvent.press(screen.getByText('Country'));
  for (const text of ['More', 'Devices', 'Try again']) fireEvent.press(screen.getByText(text));
  expect([type, press, look].map(({ mock }) => mock.calls.length)).toEqual([0, 0, 3]);
  expect(password().secureTextEntry).toBe(true);
  fireEvent.press(screen.getByLabelText(/^Show/));
  expect(password().secureTextEntry).toBe(false);
});

test('the refresh sign shows only after the user has pulled the page, until it has been read again', () => {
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

function Form() {
  const [isChecked, setChecked] = useState(false);
  const error = isChecked ? 'Missing' : undefined;
  const foot = (
    <Button type="primary" onPress={() => setChecked(true)}>
      <Text>Save</Text>
    </Button>
  );
  return (
    <Screen foot={foot}>
      <Field label="Name" />
      <Field label="VLAN" error={error} />
      <Field label="Password" error={error} />
    </Screen>
  );
}

test('the main button of a form scrolls to the first faulty field, unless that is in sight', async () => {
  render(<Form />);
  const { scrollTo, getInnerViewRef, measureInWindow } = screen.UNSAFE_getByType(ScrollView).instance;
  getInnerViewRef.mockReturnValue({ measureInWindow });
  /** `offset`: how far the form has been scrolled. */
  const press = async (offset: number) => {
    const places = [
      { top: 0, height: 500 },
      { top: -offset, height: 900 },
      { top: 700 - offset, height: 80 },
      { top: 600 - offset, height: 80 },
    ];
    for (const { top, height } of places) {
      measureInWindow.mockImplementationOnce((tell: (...place: number[]) => void) => tell(0, top, 390, height));
    }
    await act(async () => fireEvent.press(screen.getByText('Save')));
  };
  await press(0);
  expect(scrollTo.mock.calls).toEqual([[{ y: 600 - space.l }]]);
  await press(300);
  expect(scrollTo).toHaveBeenCalledTimes(1);
});
