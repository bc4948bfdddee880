/*
 * Checks what `Input` passes to the native field and what it reports to its owner, which may
 * differ: the field shows the typed text, the owner gets a cleaned one. Some tests give a fixed
 * value, others use `Form`, which feeds each reported text back as the value. The last test covers
 * the names and hints that `Field` and `Rows` supply.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Field } from './Field';
import { Input, type InputProps } from './Input';
import { Row } from './Row';
import { Rows } from './Rows';

test('the keyboard learns nothing of a password, even while it is shown', () => {
  render(<Input value="Network-2026" secureTextEntry />);
  // A function, because the props must be read anew after the eye is pressed.
  const field = () => screen.getByDisplayValue('Network-2026').props;
  expect(field()).toMatchObject({ secureTextEntry: true, autoCorrect: false });
  fireEvent.press(screen.getByLabelText('Show password'));
  const plain = { autoCorrect: false, autoCapitalize: 'none', keyboardType: 'ascii-capable' };
  expect(field()).toMatchObject({ secureTextEntry: false, ...plain });
});

test('a phone corrects sentences, but no names', () => {
  // Each call renders a tree of its own, and `screen` means the latest one, so the equal values
  // don't clash.
  const isCorrected = (props: InputProps) => {
    render(<Input value="Maier" {...props} />);
    return screen.getByDisplayValue('Maier').props.autoCorrect;
  };
  expect([{}, { multiline: true }, { autoCapitalize: 'sentences' } as const].map(isCorrected)).toEqual([
    false,
    true,
    true,
  ]);
});

test('in a number, a typed comma becomes a decimal point, and digits of other scripts become plain ones', () => {
  const change = jest.fn();
  const { rerender } = render(<Input value="" keyboardType="decimal-pad" onChangeText={change} />);
  fireEvent.changeText(screen.getByDisplayValue(''), '12,5');
  // This value has a comma between its thousands, so only a comma at the end is turned: "1,2345"
  // stays, and "1,234," becomes "1,234.".
  rerender(<Input value="1,234" keyboardType="decimal-pad" onChangeText={change} />);
  fireEvent.changeText(screen.getByDisplayValue('1,234'), '1,2345');
  fireEvent.changeText(screen.getByDisplayValue('1,234'), '1,234,');
  // Without a number keyboard, neither commas nor foreign digits are touched.
  rerender(<Input value="" onChangeText={change} />);
  fireEvent.changeText(screen.getByDisplayValue(''), 'Hall, bar');
  fireEvent.changeText(screen.getByDisplayValue(''), 'ห้อง ๑๒');
  rerender(<Input value="" keyboardType="number-pad" onChangeText={change} />);
  fireEvent.changeText(screen.getByDisplayValue(''), '၁၀ ٢٠ ๙');
  const numbers = [['12.5'], ['1,2345'], ['1,234.'], ['Hall, bar'], ['ห้อง ๑๒'], ['10 20 9']];
  expect(change.mock.calls).toEqual(numbers);
});

type FormProps = InputProps & { initialText: string; onReport: (text: string) => void };

/**
 * Keeps the reported text, not the typed one, as the value. `initialText` also serves as the label
 * by which the test finds the field, even after its text has changed.
 */
function Form({ initialText, onReport, ...props }: FormProps) {
  const [value, setValue] = useState(initialText);
  const change = (text: string) => {
    onReport(text);
    setValue(text);
  };
  return <Input aria-label={initialText} value={value} onChangeText={change} {...props} />;
}

test('blanks after a name are shown, but not reported; a password keeps a typed blank, but not a pasted one', () => {
  const onChangeText = jest.fn();
  render(
    <>
      <Form onReport={onChangeText} initialText="Old " />
      <Form onReport={onChangeText} initialText="Wi-Fi" isSsid />
      <Form onReport={onChangeText} initialText="Ali’nin" isSsid />
      <Form onReport={onChangeText} initialText="secret" secureTextEntry />
      <Form onReport={onChangeText} initialText="note" multiline />
    </>,
  );
  const type = (name: string, text: string) => fireEvent.changeText(screen.getByLabelText(name), text);
  const oldField = () => screen.getByLabelText('Old ').props.value;
  expect(oldField()).toBe('Old ');
  type('Old ', 'Maple ');
  // The owner holds "Maple", but the typed text is shown as long as its cleaned form equals the
  // value. Leaving the field drops the typed text, so the blank goes.
  expect(oldField()).toBe('Maple ');
  type('Old ', 'Maple Bar ');
  fireEvent(screen.getByLabelText('Old '), 'blur');
  expect(oldField()).toBe('Maple Bar');
  type('Wi-Fi', 'Joe’s Bar');
  expect(screen.getByLabelText('Wi-Fi').props.value).toBe('Joe’s Bar');
  // The value already has a curly quote, so the new text keeps its own; "Wi-Fi" had none, so there
  // the quote is reported straight.
  type('Ali’nin', 'Ali’nin Yeri');
  // This is no single key after "secret", so it counts as pasted and loses its blanks. The next
  // text adds one sign to "flat white", so it counts as typed and keeps its blank.
  type('secret', 'flat white \n');
  type('secret', 'flat white ');
  type('note', 'Ring ');
  expect(onChangeText.mock.calls.flat()).toEqual([
    ...['Maple', 'Maple Bar', "Joe's Bar", 'Ali’nin Yeri'],
    ...['flat white', 'flat white ', 'Ring '],
  ]);
});

test('a screen reader says what a field needs, and which rows are one choice', () => {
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
  // The query may find several elements for one group, so the labels go through a set. "Floors"
  // must be absent, because its row has `several`.
  const groups = screen.UNSAFE_getAllByProps({ role: 'radiogroup' });
  expect(new Set(groups.map(({ props }) => props['aria-label']))).toEqual(new Set(['Language']));
});
