import { fireEvent, render, screen } from '@testing-library/react-native';
import { Input } from './Input';

test('the keyboard learns nothing of a password, even while it is shown', () => {
  render(<Input value="Network-2026" secureTextEntry />);
  const field = () => screen.getByDisplayValue('Network-2026').props;
  expect(field()).toMatchObject({ secureTextEntry: true, autoCorrect: false });
  fireEvent.press(screen.getByLabelText('Show password'));
  expect(field()).toMatchObject({ secureTextEntry: false, autoCorrect: false, autoCapitalize: 'none' });
});
