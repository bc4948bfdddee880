import { fireEvent, render, screen } from '@testing-library/react-native';
import { DatePicker } from './index';

test('an iPhone’s picker begins with the present value each time it is opened', () => {
  const onConfirm = jest.fn();
  const picker = (visible: boolean, value: Date) => (
    <DatePicker
      visible={visible}
      mode="date"
      value={value}
      confirmText="Confirm"
      cancelText="Cancel"
      onConfirm={onConfirm}
      onCancel={() => {}}
    />
  );
  const [first, second] = [new Date(2024, 1, 1), new Date(2024, 5, 5)];
  render(picker(true, first));
  screen.rerender(picker(false, first));
  screen.rerender(picker(true, second));
  fireEvent.press(screen.getByText('Confirm'));
  expect(onConfirm).toHaveBeenCalledWith(second);
});
