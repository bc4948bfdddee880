/*
 * Tests what reaches the chart's web page and what comes back, without a real web view. The mock
 * keeps its latest props in `mockView` and records injected scripts in `mockInjected`. Tests read
 * the load script from those props and play the page's part by calling `onMessage`. Both variables
 * outlive a single test, as does the page that Echarts builds once, so a test that counts
 * injections after a change clears the records first.
 */
import { act, render, screen, waitFor } from '@testing-library/react-native';
import { createRef } from 'react';
import type { WebViewProps } from '#/platform/webView';
import library from './chartLibrary.json';
import { Echarts, type EchartsRef } from './Echarts';
import { TrendSeriesChart } from './TrendSeriesChart';

/**
 * Jest lifts `jest.mock` above the imports and lets its factory use outer variables only if their
 * names begin with "mock".
 */
let mockView: WebViewProps | undefined;
const mockInjected = jest.fn();
jest.mock('#/platform/webView', () => ({
  WebView: (props: WebViewProps) => {
    mockView = props;
    // Fills the ref that Echarts injects through; with an empty ref its optional call would do
    // nothing and no script would be recorded.
    require('react').useImperativeHandle(props.ref, () => ({ injectJavaScript: mockInjected }));
    return null;
  },
}));

test('the page carries the installed version of the library', () => {
  expect(library.text).toContain(`version="${require('echarts/package.json').version}"`);
});

test('the load script draws first, every later drawing merges, and the page answers', async () => {
  // Each special character could break the script: the tag would end it early, and the quote would
  // end the string.
  const name = 'Café </script>\u2028"';
  const option = { series: [{ name, type: 'line', data: [1] }] };
  const chart = createRef<EchartsRef>();
  const onPress = jest.fn();
  const element = <Echarts ref={chart} option={option} onPress={onPress} />;
  const { rerender } = render(element);
  await waitFor(() => expect(mockView).toBeDefined());
  expect(mockView?.injectedJavaScript).toContain(
    'chart().setOption({"series":[{"name":"Café \\u003c/script>\\u2028\\""',
  );
  expect(mockInjected).not.toHaveBeenCalled();

  // A new element, because React skips a render when it gets the very same one.
  rerender(<Echarts ref={chart} option={option} onPress={onPress} />);
  expect(mockInjected.mock.calls).toEqual([[expect.stringMatching(/setOption\(\{.*\}, false, false\)/)]]);

  const onFirstImage = jest.fn();
  const onSecondImage = jest.fn();
  const sendFromPage = (types: string, payload: string) =>
    act(() => mockView?.onMessage?.(JSON.stringify({ types, payload }), ''));
  chart.current?.getImage(onFirstImage);
  // Echarts keeps one callback for pictures, so this one replaces the first, which then gets
  // nothing.
  chart.current?.getImage(onSecondImage);
  sendFromPage('GET_IMAGE', 'data:image/png;base64,AA==');
  sendFromPage('GET_IMAGE', '');
  sendFromPage('ON_PRESS', JSON.stringify({ seriesName: name }));
  sendFromPage('OTHER', '');
  // Valid JSON that isn't an object must be ignored too.
  act(() => mockView?.onMessage?.('7', ''));
  expect([onFirstImage.mock.calls, onSecondImage.mock.calls]).toEqual([[], [['data:image/png;base64,AA=='], [null]]]);
  expect(onPress.mock.calls).toEqual([[{ seriesName: name }]]);
});

test('a removed series disappears from the trend', async () => {
  const trend = (...names: string[]) => (
    <TrendSeriesChart echartData={{ timeData: ['08:00'], data: names.map((name) => ({ name, data: [1] })) }} />
  );
  const { rerender } = render(trend('Download', 'Limit'));
  await waitFor(() => expect(mockView?.injectedJavaScript).toContain('Limit'));
  mockInjected.mockClear();
  rerender(trend('Download'));
  expect(mockView?.injectedJavaScript).not.toContain('Limit');
  // Merging would keep the removed series, so the shorter list has to arrive in a load script and
  // not as an injected change.
  expect(mockInjected).not.toHaveBeenCalled();
});

test('a screen reader says once whose clock a trend follows', () => {
  const data = [{ name: 'Download', data: [1, 2] }];
  render(
    <TrendSeriesChart title="Mbps" note="The project's time" echartData={{ timeData: ['08:00', '09:00'], data }} />,
  );
  const trend = screen.getByRole('slider', { name: "Download: latest 2 Mbps, highest 2 Mbps. The project's time" });
  // The note belongs to the name alone; repeated here, it would be read at every step.
  expect(trend).toHaveAccessibilityValue({ text: '09:00, Download: 2\u00a0Mbps' });
});

test('a single reading without a line shows as a dot', async () => {
  const trend = (data: (number | null)[]) => (
    <TrendSeriesChart
      key={`${data}`}
      echartData={{ timeData: data.map((_, index) => `${index}:00`), data: [{ data }] }}
    />
  );
  const { rerender } = render(trend([7]));
  const symbolSettings: unknown[] = [];
  for (const readings of [[7], [7, 8, null], [7, 8, null, 9]]) {
    rerender(trend(readings));
    // `mockView` may still hold the previous readings, whose setting would be taken for the new
    // one.
    await waitFor(() => expect(mockView?.injectedJavaScript).toContain(JSON.stringify(readings)));
    symbolSettings.push(/"showSymbol":(\w+)/.exec(mockView?.injectedJavaScript ?? '')?.[1]);
  }
  // In the second case 7 and 8 share a line; in the third, 9 stands alone after the gap.
  expect(symbolSettings).toEqual(['true', 'false', 'true']);
});
