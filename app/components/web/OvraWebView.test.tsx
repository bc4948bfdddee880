import { act, render, screen } from '@testing-library/react-native';
import { configure, settings } from '#/core/settings';
import type { WebViewProps } from '#/platform/webView';
import { OvraWebView } from './OvraWebView';
import { ServicedPage } from './ServicedPage';
import { WebViewStorage } from './WebViewStorage';

let mockView: WebViewProps;
const mockHandle = { injectJavaScript: jest.fn(), postMessage: jest.fn(), reload: jest.fn(), goBack: jest.fn() };
jest.mock('#/platform/webView', () => ({
  WebView: (props: WebViewProps) => {
    mockView = props;
    require('react').useImperativeHandle(props.ref, () => mockHandle);
    return null;
  },
}));

const pages = 'https://pages.cloud.example';

beforeEach(() => {
  jest.useFakeTimers();
  configure({ endpoints: { ...settings.endpoints, s2b2c: pages, nimbo4: 'http://93.184.216.34/cloud' } });
});

afterEach(() => jest.useRealTimers());

test.each([
  [`${pages}/#/caseCenter?accessKey=k`, true],
  ['https://pages.cloud.example:8443/', false],
  ['http://pages.cloud.example/', false],
  ['https://pages.cloud.example.evil.example/', false],
  ['https://evil.example/?https://pages.cloud.example/', false],
  ['https://pages.cloud.example@evil.example/', false],
  ['https://pages.cloud.example\\@evil.example/', false],
  // What the settings name is no page of ours either while it travels in the clear.
  ['http://93.184.216.34/cloud', false],
  ['about:blank', false],
  ['', false],
])('a message from %s is heard: %s', (url, heard) => {
  const onMessage = jest.fn();
  render(<OvraWebView source={{ uri: pages }} onMessage={onMessage} />);
  mockView.onMessage?.('{"type":"login"}', url);
  expect(onMessage.mock.calls).toEqual(heard ? [[{ nativeEvent: { data: '{"type":"login"}', url } }]] : []);
});

test('the page on screen is known to the back button, and a failed one can be loaded again', () => {
  WebViewStorage.setWebViewStorage({ navState: { canGoBack: true } });
  render(<OvraWebView source={{ uri: pages }} />);
  expect(WebViewStorage.getWebViewStorage().navState).toBeUndefined();
  const state = { url: pages, title: '', canGoBack: true, loading: false };
  act(() => mockView.onNavigationStateChange?.(state));
  expect(WebViewStorage.getWebViewStorage()).toMatchObject({ ref: mockHandle, navState: state });

  act(() => mockView.onError?.('offline'));
  act(() => screen.getByRole('button').props.onClick());
  expect(mockHandle.reload).toHaveBeenCalledTimes(1);
  expect(screen.queryByRole('button')).toBeNull();

  // The page behind a link does not come, and the user steps back to the one that did.
  act(() => mockView.onError?.('offline'));
  act(() => mockView.onLoadEnd?.());
  expect(screen.queryByRole('button')).not.toBeNull();
  act(() => mockView.onLoadEnd?.());
  expect(screen.queryByRole('button')).toBeNull();
});

test('what one of our pages asked for is told to no other page', () => {
  render(<ServicedPage uri={pages} />);
  const ask = () => act(() => mockView.onMessage?.('{"command":"onLinkKnowledge","payload":{}}', pages));
  ask();
  expect(mockHandle.postMessage).toHaveBeenCalledTimes(1);
  act(() =>
    mockView.onNavigationStateChange?.({ url: 'https://evil.example/', title: '', canGoBack: true, loading: true }),
  );
  ask();
  expect(mockHandle.postMessage).toHaveBeenCalledTimes(1);
});
