/*
 * Opens the sheet of a `Select`, renders the page again with another handler while the sheet is
 * open, and then picks an option.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { OverlayHost } from '../overlay/OverlayHost';
import { Select } from './Select';

test('a choice calls the latest handler, not the one from when the sheet opened', () => {
  const [oldHandler, newHandler] = [jest.fn(), jest.fn()];
  const page = (onChange: (value: string | number) => void) => (
    <OverlayHost>
      <Select value={1} onChange={onChange}>
        {['One hour', 'Two hours'].map((text, index) => (
          <Select.Option key={text} value={index + 1}>
            {text}
          </Select.Option>
        ))}
      </Select>
    </OverlayHost>
  );
  const { rerender } = render(page(oldHandler));
  fireEvent.press(screen.getByText('One hour'));
  rerender(page(newHandler));
  fireEvent.press(screen.getByText('Two hours'));
  // "Two hours" has index 1, so its value is 1 + 1 = 2. `Select` reads the handler from a ref at
  // the moment of the choice.
  expect([oldHandler.mock.calls, newHandler.mock.calls]).toEqual([[], [[2]]]);
});
