import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { DatePicker } from './index';

type Wheels = { onValueChange: (event: object, date: Date) => void };
let mockWheels: Wheels;
jest.mock('@react-native-community/datetimepicker', () => ({
  __esModule: true,
  default: (props: Wheels) => {
    mockWheels = props;
    return null;
  },
}));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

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
const [february, june] = [new Date(2024, 1, 1), new Date(2024, 5, 5)];

test('an iPhone’s picker begins with the present value each time it is opened', () => {
  render(picker(true, february));
  screen.rerender(picker(false, february));
  screen.rerender(picker(true, june));
  fireEvent.press(screen.getByText('Confirm'));
  act(() => jest.runAllTimers());
  expect(onConfirm.mock.calls).toEqual([[june]]);
});

test('a wheel that still turns when it is confirmed gives the value on which it stops', () => {
  onConfirm.mockClear();
  render(picker(true, february));
  fireEvent(screen.getByTestId('wheels'), 'touchEnd');
  fireEvent.press(screen.getByText('Confirm'));
  act(() => jest.advanceTimersByTime(500));
  expect(onConfirm).not.toHaveBeenCalled();
  act(() => mockWheels.onValueChange({}, june));
  act(() => jest.runAllTimers());
  expect(onConfirm.mock.calls).toEqual([[june]]);
});
