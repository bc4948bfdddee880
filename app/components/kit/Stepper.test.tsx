import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Stepper } from './Stepper';

function Owner({ onChange }: { onChange: (value: number | '') => void }) {
  const [value, setValue] = useState<number | ''>(20);
  const change = (newValue: number | '') => {
    onChange(newValue);
    setValue(newValue);
  };
  return <Stepper value={value} min={5} max={50} onChange={change} accessibilityLabel="Channel" />;
}

test('the field shows digits as they are typed, and keeps to the limits once it is left', () => {
  const onChangeValue = jest.fn();
  render(<Owner onChange={onChangeValue} />);
  const field = () => screen.getByLabelText('Channel');
  const shownTexts: string[] = [];
  for (const typedText of ['1', '1a2', '12.5', '120']) {
    fireEvent.changeText(field(), typedText);
    shownTexts.push(field().props.value);
  }
  fireEvent(field(), 'blur');
  expect([...shownTexts, field().props.value]).toEqual(['1', '1', '12.5', '120', '50']);
  fireEvent.changeText(field(), '1');
  fireEvent.press(screen.getByLabelText('Channel, More'));
  expect(field().props.value).toBe('6');
  expect(onChangeValue.mock.calls.flat()).toEqual([5, 12, 50, 5, 6]);
});
