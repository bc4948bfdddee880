import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { overlays } from '#/core/overlays';
import { askDevicePassword } from '#/model/onSite/askDevicePassword';
import { closeTop } from './closeTop';
import { OverlayHost } from './OverlayHost';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const ask = () => {
  let answer!: Promise<string | undefined>;
  act(() => {
    answer = askDevicePassword('Password of the switch');
  });
  return answer;
};
const settle = () => act(() => jest.advanceTimersByTime(1000));

test('a question for a device password always gets an answer: the password, or none', async () => {
  render(<OverlayHost />);
  const firstAnswer = ask();
  fireEvent.changeText(screen.getByDisplayValue(''), 'Switch-2026');
  fireEvent.press(screen.getByText('OK'));
  settle();
  expect(await firstAnswer).toBe('Switch-2026');
  for (const leave of [
    () => fireEvent.press(screen.getByText('Cancel')),
    closeTop,
    () => overlays.close(overlays.list()[0]?.id ?? 0),
  ]) {
    const nextAnswer = ask();
    act(() => void leave());
    settle();
    expect(await nextAnswer).toBeUndefined();
  }
  expect(overlays.list()).toEqual([]);
});
