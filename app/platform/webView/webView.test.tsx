/*
 * Renders the web view over a mocked native one that keeps its latest props and takes a number at
 * its first render, so a higher number shows that React has built a new view.
 */
import { act, render } from '@testing-library/react-native';
import type { WebViewProps } from 'react-native-webview';
import { WebView } from '.';

let mockShown: WebViewProps & { born: number };
let mockBorn = 0;
jest.mock('react-native-webview', () => ({
  WebView: (props: WebViewProps) => {
    const [born] = require('react').useState(() => ++mockBorn);
    mockShown = { ...props, born };
    return null;
  },
}));

test('a page that the phone has ended in the background is loaded again, once each time', () => {
  render(<WebView source={{ uri: 'https://pages.cloud.example' }} />);
  // This handler belongs to the first render, where `endCount` is 0: called twice, it sets 1 both
  // times.
  const { onContentProcessDidTerminate: end } = mockShown;
  // An iPhone reports it again while the old view is removed.
  act(() => end?.({} as never));
  act(() => end?.({} as never));
  expect(mockShown.born).toBe(2);
  act(() => mockShown.onRenderProcessGone?.({} as never));
  expect(mockShown.born).toBe(3);
});
