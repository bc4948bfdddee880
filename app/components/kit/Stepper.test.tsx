import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { Stepper } from './Stepper';

function Owner({ onChange }: { onChange: (value: number | '') => void }) {
  const [value, setValue] = useState<number | ''>(20);
  const change = (next: number | '') => {
    onChange(next);
    setValue(next);
  };
  return <Stepper value={value} min={5} max={50} onChange={change} accessibilityLabel="Channel" />;
}

test('the field shows digits as they are typed, and keeps to the limits once it is left', () => {
  const heard = jest.fn();
  render(<Owner onChange={heard} />);
  const field = () => screen.getByLabelText('Channel');
  const shown: string[] = [];
  for (const typed of ['1', '1a2', '120']) {
    fireEvent.changeText(field(), typed);
    shown.push(field().props.value);
  }
  fireEvent(field(), 'blur');
  expect([...shown, field().props.value]).toEqual(['1', '12', '120', '50']);
  fireEvent.changeText(field(), '1');
  fireEvent.press(screen.getByLabelText('Channel, More'));
  expect(field().props.value).toBe('6');
  expect(heard.mock.calls.flat()).toEqual([5, 12, 50, 5, 6]);
});
