import { type ReactNode, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Colors } from '#/core/constants/Colors';
import { WebView, type WebViewHandle, type WebViewNavigation } from '#/platform/webView';
import { isWebAddress } from '#/services/cloud/cloudAddress';
import { fill } from '../theme';
import { NoAccessView } from './NoAccessView';
import { usePageLoad } from './usePageLoad';
import { useShownPage } from './useShownPage';
import type { WebViewRecord } from './WebViewStorage';

/** A message in the format of the platform's own web view. */
export type PageEvent = { nativeEvent: { data: string; url: string } };

export type PlainWebViewProps = {
  webUrl: string;
  _onMessage?: (event: PageEvent) => void;
  /** With `navStateTitle`, the header shows its left button only while there is something to go back to. */
  navigation?: { setParams: (params: { showLeftButton: boolean }) => void };
  navStateTitle?: string;
  /** Films start without a tap. */
  films?: boolean;
  /** Replaces a page that couldn't be loaded. By default, a view with a button to try again. */
  failure?: ReactNode;
};

type Props = PlainWebViewProps & {
  loadScript?: string;
  /**
   * What `WebViewStorage` keeps of the page beside `webViewIns`. `state` is undefined until the page begins to load.
   */
  storageEntriesOf: (state?: WebViewNavigation) => WebViewRecord;
  onLoaded?: () => void;
};

/**
 * Shows a web page, with a spinner while it loads and a notice if it fails. The base of `CommonWebView` and
 * `CommonWebView2`.
 */
export function PlainWebView(props: Props) {
  const { webUrl, _onMessage, navigation, navStateTitle, loadScript, storageEntriesOf, onLoaded } = props;
  const view = useRef<WebViewHandle>(null);
  /** Not for further pages, which the user opens by links: he sees the last one meanwhile. */
  const [showsSpinner, setShowsSpinner] = useState(true);
  const load = usePageLoad();
  const isPage = isWebAddress(webUrl);

  const latestState = useRef<WebViewNavigation>(undefined);
  const noteState = useShownPage(() => ({ webViewIns: view.current, ...storageEntriesOf(latestState.current) }));
  const onNavigate = (state: WebViewNavigation) => {
    latestState.current = state;
    noteState();
    if (!navigation || !navStateTitle) return;
    navigation.setParams({ showLeftButton: state.canGoBack || (state.loading && state.title === navStateTitle) });
  };
  const refresh = () => {
    load.forgetFailure();
    setShowsSpinner(true);
    view.current?.reload();
  };

  return (
    <View style={styles.frame}>
      {isPage ? (
        <WebView
          ref={view}
          source={{ uri: webUrl }}
          injectedJavaScript={loadScript}
          mediaPlaybackRequiresUserAction={!props.films}
          onMessage={(data, url) => _onMessage?.({ nativeEvent: { data, url } })}
          onNavigationStateChange={onNavigate}
          onLoadEnd={() => {
            setShowsSpinner(false);
            if (load.noteEnd()) onLoaded?.();
          }}
          onError={load.noteFailure}
        />
      ) : null}
      {showsSpinner && isPage ? <ActivityIndicator size="large" color={Colors.primary5} style={styles.busy} /> : null}
      {load.hasFailed || !isPage ? (
        <View style={fill}>{props.failure ?? <NoAccessView refresh={refresh} />}</View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1 },
  busy: { position: 'absolute', top: 20, alignSelf: 'center' },
});
