import { useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';
import { WebView as NativeWebView } from 'react-native-webview';
import { frameStyle } from './frameStyle';
import type { WebViewProps } from './types';

export type * from './types';

const ofTheWeb = /^(https?|about|data|blob):/i;

export function WebView({
  ref,
  style,
  backgroundColor,
  onMessage,
  onError,
  onShouldStartLoad,
  ...props
}: WebViewProps) {
  const view = useRef<NativeWebView>(null);
  useImperativeHandle(ref, () => ({
    injectJavaScript: (script) => view.current?.injectJavaScript(`${script}; true;`),
    postMessage: (text) =>
      view.current?.injectJavaScript(
        `window.dispatchEvent(new MessageEvent('message', { data: ${JSON.stringify(text)} })); true;`,
      ),
    reload: () => view.current?.reload(),
    goBack: () => view.current?.goBack(),
  }));
  const isFile = 'uri' in props.source && props.source.uri.startsWith('file:');
  return (
    <View style={frameStyle(style)}>
      <NativeWebView
        {...props}
        ref={view}
        style={backgroundColor ? { backgroundColor } : undefined}
        domStorageEnabled
        allowFileAccess={isFile}
        // Whatever is not on this list goes to any application that takes it: a page must not start those.
        originWhitelist={[isFile ? 'file://*' : '*']}
        onMessage={({ nativeEvent }) => onMessage?.(nativeEvent.data, nativeEvent.url)}
        onError={({ nativeEvent }) => onError?.(nativeEvent.description)}
        onShouldStartLoadWithRequest={({ url }) => onShouldStartLoad?.(url) !== false && (isFile || ofTheWeb.test(url))}
      />
    </View>
  );
}
