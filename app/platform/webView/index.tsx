import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { Platform, View } from 'react-native';
import { WebView as NativeWebView } from 'react-native-webview';
import { isPrivateAddress } from '#/core/privateAddress';
import { holdWifi } from '../wifi/overWifi';
import { frameStyle } from './frameStyle';
import type { WebViewProps } from './types';

export type * from './types';

const ofTheWeb = /^(https?|about|data|blob):/i;

/** The screens say themselves that a page is on its way or did not come. */
const nothing = () => <View />;

/** Whether the page can be asked for: those of a device in the room come over the Wi-Fi, as long as they are shown. */
const useWayTo = (source: WebViewProps['source']) => {
  const [, host = ''] = ('uri' in source && /^https?:\/\/([^/:?#]+)/i.exec(source.uri)) || [];
  const isInRoom = isPrivateAddress(host);
  const [isOpen, setOpen] = useState(!isInRoom);
  useEffect(() => {
    if (!isInRoom) return;
    const held = holdWifi();
    void held.then(() => setOpen(true));
    return () => void held.then((release) => release());
  }, [isInRoom]);
  return isOpen;
};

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
  const isOpen = useWayTo(props.source);
  /** How often the phone has ended the page. It does so with those that nobody looks at, and leaves them white. */
  const [ends, setEnds] = useState(0);
  // The view is done for, too. An iPhone may say the same again as that goes: it counts as one.
  const beginAnew = () => setEnds(ends + 1);
  useImperativeHandle(ref, () => ({
    injectJavaScript: (script) => view.current?.injectJavaScript(`${script}; true;`),
    // Pages of the cloud listen where this library speaks, which isn't the same place on both systems.
    postMessage: (text) => view.current?.postMessage(text),
    // A text has no address from which it could come again.
    reload: () => ('html' in props.source ? beginAnew() : view.current?.reload()),
    goBack: () => view.current?.goBack(),
  }));
  const isFile = 'uri' in props.source && props.source.uri.startsWith('file:');
  return (
    <View style={frameStyle(style)}>
      {isOpen ? (
        <NativeWebView
          {...props}
          key={ends}
          ref={view}
          style={backgroundColor ? { backgroundColor } : undefined}
          domStorageEnabled
          allowFileAccess={isFile}
          allowsInlineMediaPlayback
          allowsFullscreenVideo
          // iPhones otherwise keep the cookies of pages and those of the application apart.
          sharedCookiesEnabled
          // Links to a new window open here, too: nobody sees another one.
          setSupportMultipleWindows={false}
          renderLoading={nothing}
          renderError={nothing}
          // Whatever is not on this list goes to any application that takes it: a page must not start those.
          originWhitelist={[isFile ? 'file://*' : '*']}
          onContentProcessDidTerminate={beginAnew}
          onRenderProcessGone={beginAnew}
          // On Android a page that only changes its address says so, too, and never that it is there.
          onLoadStart={({ nativeEvent }) => {
            if (Platform.OS === 'ios' || nativeEvent.loading) onLoadStart?.();
          }}
          onMessage={({ nativeEvent }) => onMessage?.(nativeEvent.data, nativeEvent.url)}
          onError={({ nativeEvent }) => onError?.(nativeEvent.description)}
          onShouldStartLoadWithRequest={({ url, isTopFrame }) => {
            const isPage = ofTheWeb.test(url);
            // Only iPhones ask for the frames in a page, too, and say so.
            return ((isPage && isTopFrame === false) || onShouldStartLoad?.(url) !== false) && (isFile || isPage);
          }}
        />
      ) : null}
    </View>
  );
}
