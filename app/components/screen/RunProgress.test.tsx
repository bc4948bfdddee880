import { render, screen } from '@testing-library/react-native';
import { RunProgress } from './RunProgress';

let mockAwake = 0;
jest.mock('#/platform/keepAwake', () => ({
  keepAwake: () => {
    mockAwake++;
    return () => void mockAwake--;
  },
}));

test('the phone stays awake as long as it does the work itself', () => {
  render(<RunProgress title="The cloud tunes the Wi-Fi" />);
  expect(mockAwake).toBe(0);
  screen.rerender(<RunProgress title="The devices get their settings" needsPhone />);
  expect(mockAwake).toBe(1);
  screen.rerender(<RunProgress title="They have them" needsPhone percent={100} />);
  expect(mockAwake).toBe(0);
  screen.rerender(<RunProgress title="The next ones" needsPhone />);
  screen.unmount();
  expect(mockAwake).toBe(0);
});
