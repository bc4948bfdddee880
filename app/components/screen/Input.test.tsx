import { fireEvent, render, screen } from '@testing-library/react-native';
import { Field } from './Field';
import { Input } from './Input';
import { Row } from './Row';
import { Rows } from './Rows';

test('the keyboard learns nothing of a password, even while it is shown', () => {
  render(<Input value="Network-2026" secureTextEntry />);
  const field = () => screen.getByDisplayValue('Network-2026').props;
  expect(field()).toMatchObject({ secureTextEntry: true, autoCorrect: false });
  fireEvent.press(screen.getByLabelText('Show password'));
  expect(field()).toMatchObject({ secureTextEntry: false, autoCorrect: false, autoCapitalize: 'none' });
});

test('a comma typed into a number is its decimal point', () => {
  const change = jest.fn();
  const { rerender } = render(<Input value="" keyboardType="decimal-pad" onChangeText={change} />);
  fireEvent.changeText(screen.getByDisplayValue(''), '12,5');
  rerender(<Input value="1,234" keyboardType="decimal-pad" onChangeText={change} />);
  fireEvent.changeText(screen.getByDisplayValue('1,234'), '1,2345');
  fireEvent.changeText(screen.getByDisplayValue('1,234'), '1,234,');
  rerender(<Input value="" onChangeText={change} />);
  fireEvent.changeText(screen.getByDisplayValue(''), 'Hall, bar');
  expect(change.mock.calls).toEqual([['12.5'], ['1,2345'], ['1,234.'], ['Hall, bar']]);
});

test('a screen reader hears what a field needs, and which rows are one choice', () => {
  render(
    <>
      <Field label="Name" required error="Enter a name">
        <Input value="" />
      </Field>
      <Rows title="Language">
        <Row title="English" chosen onPress={() => {}} />
        <Row title="中文" chosen={false} onPress={() => {}} />
      </Rows>
      <Rows title="Floors">
        <Row title="First" chosen several onPress={() => {}} />
      </Rows>
    </>,
  );
  expect(screen.getByLabelText('Name').props).toMatchObject({
    'aria-required': true,
    'aria-invalid': true,
    'aria-describedby': screen.getByText('Enter a name').props.id,
    accessibilityHint: 'Enter a name',
  });
  const groups = screen.UNSAFE_getAllByProps({ role: 'radiogroup' });
  expect(new Set(groups.map(({ props }) => props['aria-label']))).toEqual(new Set(['Language']));
});
