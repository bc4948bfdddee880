/*
 * Drives the web view components through a fake platform view. The fake keeps the props of its
 * latest render in `mockView`, so a test plays the page's part by calling `onMessage`, `onError`,
 * `onLoadEnd` or `onNavigationStateChange`, and then looks at `mockHandle`, the screen or
 * `WebViewStorage`. The handle and the storage outlive a single test, so tests about the stored
 * record first put their own into it.
 */
import { NavigationContext } from '@react-navigation/native';
import { act, render, screen } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { Provider } from 'react-redux';
import { configure, settings } from '#/core/settings';
import { store } from '#/core/store/store';
import type { WebViewProps } from '#/platform/webView';
import { OverlayHost } from '../overlay/OverlayHost';
import { OvraWebView } from './OvraWebView';
import { ServicedPage } from './ServicedPage';
import { WebViewStorage } from './WebViewStorage';

/**
 * Jest lifts `jest.mock` above the imports and lets its factory use outer variables only if their
 * names begin with `mock`.
 */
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

// Scheme, host and port must all match an encrypted address of the settings; a match elsewhere in
// the text doesn't count. Parsers disagree about the backslash: browsers read it as a slash,
// others as part of what precedes the `@`.
test.each([
  [`${pages}/#/caseCenter?accessKey=k`, true],
  ['https://pages.cloud.example:8443/', false],
  ['http://pages.cloud.example/', false],
  ['https://pages.cloud.example.evil.example/', false],
  ['https://evil.example/?https://pages.cloud.example/', false],
  ['https://pages.cloud.example@evil.example/', false],
  ['https://pages.cloud.example\\@evil.example/', false],
  // In the settings, but not encrypted.
  ['http://93.184.216.34/cloud', false],
  ['about:blank', false],
  ['', false],
])('a message from %s is heard: %s', (url, isHeard) => {
  const onMessage = jest.fn();
  render(<OvraWebView source={{ uri: pages }} onMessage={onMessage} />);
  mockView.onMessage?.('{"type":"login"}', url);
  expect(onMessage.mock.calls).toEqual(isHeard ? [[{ nativeEvent: { data: '{"type":"login"}', url } }]] : []);
});

test('the page on screen is known to the back button, and a failed one can be loaded again', () => {
  // Stands for the record of an earlier page, which a newly mounted view has to clear.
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

  // The page of a link can't be loaded, and the user goes back to the one before.
  act(() => mockView.onError?.('offline'));
  // The first `onLoadEnd` belongs to the load that has just failed, so the button must stay. Only
  // the second one, from the page before, takes it away.
  act(() => mockView.onLoadEnd?.());
  expect(screen.queryByRole('button')).not.toBeNull();
  act(() => mockView.onLoadEnd?.());
  expect(screen.queryByRole('button')).toBeNull();
});

/** A screen that another one can cover. */
const coverableScreen = () => {
  const listeners = new Set<() => void>();
  let isCovered = false;
  const navigation = {
    isFocused: () => !isCovered,
    // The event's name is ignored: listeners for focus and blur all run on each change, and must
    // ask `isFocused` what is true now.
    addListener: (_event: string, listener: () => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
  const cover = (willBeCovered: boolean) =>
    act(() => {
      // Set before the listeners run, because they may call `isFocused`.
      isCovered = willBeCovered;
      for (const listener of listeners) listener();
    });
  return {
    cover,
    onScreen: (page: ReactNode) => <NavigationContext value={navigation as never}>{page}</NavigationContext>,
  };
};

test('a page under another screen does not overwrite the record of the visible one', () => {
  const state = (url: string) => ({ url, title: '', canGoBack: true, loading: false });
  const { cover, onScreen } = coverableScreen();
  const { rerender } = render(onScreen(<OvraWebView source={{ uri: pages }} />));
  // The covered page's own handler, kept to report a navigation that finishes late.
  const { onNavigationStateChange } = mockView;
  cover(true);
  const visiblePage = { ref: { goBack: jest.fn() } as never, navState: state('https://above.example') };
  WebViewStorage.setWebViewStorage(visiblePage);

  act(() => onNavigationStateChange?.(state(`${pages}/late`)));
  // A new `onLoad` function changes the props, so the covered page renders again; that must not
  // write the record either.
  rerender(onScreen(<OvraWebView source={{ uri: pages }} onLoad={() => {}} />));
  expect(WebViewStorage.getWebViewStorage()).toMatchObject(visiblePage);

  // The late address was held back, not lost: it enters the record once the page is visible again.
  cover(false);
  expect(WebViewStorage.getWebViewStorage()).toMatchObject({ ref: mockHandle, navState: state(`${pages}/late`) });
});

test('pictures that a covered page opens are shown when the user comes back to it', () => {
  const { cover, onScreen } = coverableScreen();
  render(
    <Provider store={store}>
      <OverlayHost>{onScreen(<ServicedPage uri={`${pages}?isTabWebView=true`} />)}</OverlayHost>
    </Provider>,
  );
  cover(true);
  const imgUrlArray = ['https://a.example/1.png'];
  act(() => mockView.onMessage?.(JSON.stringify({ command: 'showImg', payload: { imgUrlArray } }), pages));
  expect(screen.queryByText('Save')).toBeNull();
  cover(false);
  expect(screen.getByText('Save')).toBeTruthy();
});

test("an answer goes only to the cloud's own pages", () => {
  render(<ServicedPage uri={pages} />);
  const ask = () => act(() => mockView.onMessage?.('{"command":"onLinkKnowledge","payload":{}}', pages));
  ask();
  expect(mockHandle.postMessage).toHaveBeenCalledTimes(1);
  // The message still names `pages` as its sender, but the view has begun to load another address.
  // The count stays at 1, so what matters is also where the answer would arrive.
  act(() =>
    mockView.onNavigationStateChange?.({ url: 'https://evil.example/', title: '', canGoBack: true, loading: true }),
  );
  ask();
  expect(mockHandle.postMessage).toHaveBeenCalledTimes(1);
});
