import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { Platform, View } from 'react-native';
import { WebView as NativeWebView } from 'react-native-webview';
import { isPrivateAddress } from '#/core/privateAddress';
import { holdWifi } from '../wifi/overWifi';
import { frameStyle } from './frameStyle';
import type { WebViewProps } from './types';

export type * from './types';

const webAddress = /^(https?|about|data|blob):/i;

/** The screens show loading and failure themselves. */
const renderNothing = () => <View />;

/**
 * Returns whether the page can be loaded. For that of a device on site, the application is first tied to
 * the Wi-Fi, until the page closes.
 */
const useIsReachable = (source: WebViewProps['source']) => {
  const [, host = ''] = ('uri' in source && /^https?:\/\/([^/:?#]+)/i.exec(source.uri)) || [];
  const isOnSite = isPrivateAddress(host);
  const [isReachable, setReachable] = useState(!isOnSite);
  useEffect(() => {
    if (!isOnSite) return;
    const wifiHold = holdWifi();
    void wifiHold.then(() => setReachable(true));
    return () => void wifiHold.then((release) => release());
  }, [isOnSite]);
  return isReachable;
};

/**
 * Shows a web page, a file or HTML text in the application. `onShouldStartLoad` may refuse addresses that the page
 * opens.
 */
export function WebView({
  ref,
  style,
  backgroundColor,
  onMessage,
  onError,
  onShouldStartLoad,
  onLoadStart,
  ...props
}: WebViewProps) {
  const view = useRef<NativeWebView>(null);
  const isReachable = useIsReachable(props.source);
  /** How often the phone has ended the page. It ends pages in the background, and leaves them white. */
  const [endCount, setEndCount] = useState(0);
  // The old view is unusable. An iPhone may report the end again while it is removed: both reports count as one.
  const beginAnew = () => setEndCount(endCount + 1);
  useImperativeHandle(ref, () => ({
    injectJavaScript: (script) => view.current?.injectJavaScript(`${script}; true;`),
    // The cloud's pages listen for the messages of this library, which come to another object on each system.
    postMessage: (text) => view.current?.postMessage(text),
    // HTML text has no address from which it could be loaded again.
    reload: () => ('html' in props.source ? beginAnew() : view.current?.reload()),
    goBack: () => view.current?.goBack(),
  }));
  const isFile = 'uri' in props.source && props.source.uri.startsWith('file:');
  return (
    <View style={frameStyle(style)}>
      {isReachable ? (
        <NativeWebView
          {...props}
          key={endCount}
          ref={view}
          style={backgroundColor ? { backgroundColor } : undefined}
          domStorageEnabled
          allowFileAccess={isFile}
          allowsInlineMediaPlayback
          allowsFullscreenVideo
          // iPhones otherwise keep the cookies of pages and those of the application apart.
          sharedCookiesEnabled
          // Links to a new window open here, too: another window would be invisible.
          setSupportMultipleWindows={false}
          renderLoading={renderNothing}
          renderError={renderNothing}
          // The library opens addresses that aren't listed in other applications. A page must not start those.
          originWhitelist={[isFile ? 'file://*' : '*']}
          onContentProcessDidTerminate={beginAnew}
          onRenderProcessGone={beginAnew}
          // On Android, a page that only changes its address also reports a start, but never an end.
          onLoadStart={({ nativeEvent }) => {
            if (Platform.OS === 'ios' || nativeEvent.loading) onLoadStart?.();
          }}
          onMessage={({ nativeEvent }) => onMessage?.(nativeEvent.data, nativeEvent.url)}
          onError={({ nativeEvent }) => onError?.(nativeEvent.description)}
          onShouldStartLoadWithRequest={({ url, isTopFrame }) => {
            const isPage = webAddress.test(url);
            // Only iPhones also ask for the frames in a page, and mark them.
            const isInnerFrame = isPage && isTopFrame === false;
            const isAllowed = isInnerFrame || onShouldStartLoad?.(url) !== false;
            return isAllowed && (isFile || isPage);
          }}
        />
      ) : null}
    </View>
  );
}
