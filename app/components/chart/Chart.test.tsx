/*
 * Renders real charts and checks two things: where the titles of vertical axes stand, and what a
 * screen reader's steps do. The first part reads positions from the drawn SVG elements and
 * compares them with margins and text widths. The second sends accessibility actions to the slider
 * that wraps the chart and watches `onFocus`.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text as SvgText } from 'react-native-svg';
import { textWidth } from '../textWidth';
import { titleText } from './axisStyle';
import { Chart } from './Chart';
import { speechOf } from './figures';
import { margins, plotSize } from './plot';
import { YAxis } from './YAxis';

/** Returns the x of a title's middle, measured from its axis. */
const titleAt = (title: string, width: number, position: 'left' | 'right') => {
  render(
    <Chart width={width} height={150}>
      <YAxis data={[0, 1]} title={title} position={position} />
    </Chart>,
  );
  const [titleElement] = screen.UNSAFE_getAllByType(SvgText).filter(({ props }) => props.children === title);
  const x = Number(titleElement?.props.x);
  // Leaves one chart at a time, so the next call can't find this title again.
  screen.unmount();
  return x;
};

test.each([296, 366, 416, 696])('on a chart %d wide each title stands at its axis and within the drawing', (width) => {
  for (const title of ['Score', 'Количество клиентов']) {
    const halfWidth = textWidth(title, titleText) / 2;
    const left = titleAt(title, width, 'left');
    const right = titleAt(title, width, 'right');
    // The drawing reaches `margins.left` beyond the left axis, so the title's outer edge may go no
    // further.
    expect(left - halfWidth).toBeGreaterThanOrEqual(-margins.left);
    expect(right + halfWidth).toBeLessThanOrEqual(margins.right);
    expect(Math.max(Math.abs(left), Math.abs(right))).toBeLessThanOrEqual(Math.max(halfWidth, 24));
    // `right` counts from the right axis; adding the plot's width makes it comparable with `left`.
    expect(left + halfWidth).toBeLessThan(plotSize(width, 0).width + right - halfWidth);
  }
});

test('a screen reader steps through the moments of a chart, from the latest one', () => {
  const clients = [5, 8, 6];
  const onFocus = jest.fn();
  const speech = speechOf([{ name: 'Clients', values: clients }], ['08:00', '09:00', '10:00']);
  render(<Chart width={336} height={150} data={clients} speech={speech} onFocus={onFocus} />);
  const chart = screen.getByRole('slider', { name: 'Clients: latest 6, highest 8.' });
  const step = (actionName: string) => fireEvent(chart, 'accessibilityAction', { nativeEvent: { actionName } });
  expect(chart).toHaveAccessibilityValue({ text: '10:00, Clients: 6' });
  step('decrement');
  expect(chart).toHaveAccessibilityValue({ text: '09:00, Clients: 8' });
  step('increment');
  step('increment');
  // From index 2 the steps lead to 1 and 2; the last one stays at 2 but is still reported.
  expect(onFocus.mock.calls.map(([{ index }]) => index)).toEqual([1, 2, 2]);
});
