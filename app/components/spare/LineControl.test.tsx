/*
 * Checks that the switch inside a `LineControl` row and the row itself answer presses separately.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { LineControl } from './LineControl';

test('a row and its switch can be pressed separately', () => {
  const [onOpen, onTurn] = [jest.fn(), jest.fn()];
  render(<LineControl switchText="Cameras" isSwitch enable callBack={onOpen} onValueChange={onTurn} />);
  fireEvent.press(screen.getByRole('switch', { name: 'Cameras' }));
  // `enable` starts true, so this press asks for false, and the row's handler must still be at 0
  // calls.
  expect([onOpen.mock.calls.length, onTurn.mock.calls]).toEqual([0, [[false]]]);
  fireEvent.press(screen.getByRole('button', { name: 'Cameras' }));
  expect([onOpen.mock.calls.length, onTurn.mock.calls.length]).toEqual([1, 1]);
});
