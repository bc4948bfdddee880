import { fireEvent, render, screen } from '@testing-library/react-native';
import { Slider } from './Slider';

test('a slider whose value is not known stands at its minimum', () => {
  const onChange = jest.fn();
  render(<Slider value={Number.NaN} min={5} max={50} onChange={onChange} style={{ width: 200 }} />);
  const track = screen.root.children[0] as typeof screen.root;
  fireEvent(track, 'layout', { nativeEvent: { layout: { width: 200, height: 24 } } });
  const thumb = screen.getByRole('slider');
  expect(thumb).toHaveAccessibilityValue({ now: 5 });
  fireEvent(thumb, 'accessibilityAction', { nativeEvent: { actionName: 'increment' } });
  expect(onChange).toHaveBeenCalledWith(6);
});
