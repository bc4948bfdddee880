import { useCallback, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { WebView, type WebViewHandle, type WebViewNavigation } from '#/platform/webView';
import { fill } from '../theme';
import { NoAccessView } from './NoAccessView';
import { WebViewStorage } from './WebViewStorage';

/** As the platform's own web view hands a message over. */
export type PageEvent = { nativeEvent: { data: string; url: string } };

export type PlainWebViewProps = {
  webUrl: string;
  _onMessage?: (event: PageEvent) => void;
  /** With both, the header shows its left button only while there is something to go back to. */
  navigation?: { setParams: (params: { showLeftButton: boolean }) => void };
  navStateTitle?: string;
};

type Props = PlainWebViewProps & {
  loadScript?: string;
  keepState: (state: WebViewNavigation) => void;
  onLoaded?: () => void;
};

/** What the two simple web views have in common. */
export function PlainWebView(props: Props) {
  const { webUrl, _onMessage, navigation, navStateTitle, loadScript, keepState, onLoaded } = props;
  const [face, setFace] = useState<'first load' | 'shown' | 'failed'>('first load');

  const register = useCallback((webViewIns: WebViewHandle | null) => {
    if (webViewIns) WebViewStorage.setWebViewStorage({ webViewIns });
  }, []);
  const follow = (state: WebViewNavigation) => {
    keepState(state);
    if (!navigation || !navStateTitle) return;
    navigation.setParams({ showLeftButton: state.canGoBack || (state.loading && state.title === navStateTitle) });
  };
  const refresh = () => {
    setFace('first load');
    WebViewStorage.getWebViewStorage().webViewIns?.reload();
  };

  return (
    <View style={styles.frame}>
      <WebView
        ref={register}
        source={{ uri: webUrl }}
        injectedJavaScript={loadScript}
        onMessage={(data, url) => _onMessage?.({ nativeEvent: { data, url } })}
        onNavigationStateChange={follow}
        onLoadEnd={() => {
          setFace((now) => (now === 'failed' ? now : 'shown'));
          onLoaded?.();
        }}
        onError={() => setFace('failed')}
      />
      {face === 'first load' ? <ActivityIndicator size="large" color={Colors.primary5} style={styles.busy} /> : null}
      {face === 'failed' ? (
        <View style={fill}>
          <NoAccessView refresh={refresh} />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  busy: { position: 'absolute', top: 20, alignSelf: 'center' },
});
