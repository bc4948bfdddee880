import { fireEvent, render, screen } from '@testing-library/react-native';
import { LineControl } from './LineControl';

test('a row and its switch can be pressed separately', () => {
  const [open, turn] = [jest.fn(), jest.fn()];
  render(<LineControl switchText="Cameras" isSwitch enable callBack={open} onValueChange={turn} />);
  fireEvent.press(screen.getByRole('switch', { name: 'Cameras' }));
  expect([open.mock.calls.length, turn.mock.calls]).toEqual([0, [[false]]]);
  fireEvent.press(screen.getByRole('button', { name: 'Cameras' }));
  expect([open.mock.calls.length, turn.mock.calls.length]).toEqual([1, 1]);
});
