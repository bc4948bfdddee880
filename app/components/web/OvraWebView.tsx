import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { gobackAndSetStatusBar } from '#/core/helpers/goBack';
import { back } from '#/core/navigation';
import { openLink } from '#/platform/links';
import { WebView, type WebViewHandle, type WebViewNavigation } from '#/platform/webView';
import { isCloudAddress, isWebAddress } from '#/services/cloud/cloudAddress';
import { fill } from '../theme';
import { LoadingBar } from './LoadingBar';
import { NoAccessView } from './NoAccessView';
import type { PageEvent } from './PlainWebView';
import { usePageLoad } from './usePageLoad';
import { useShownPage } from './useShownPage';

export type OvraWebViewRef = {
  postMessage: (text: string) => void;
  injectJavaScript: (script: string) => void;
  /** Goes back in the page's history, or leaves the screen if there is none. */
  newGoBack: () => void;
  refresh: () => void;
};

type Props = {
  ref?: Ref<OvraWebViewRef>;
  source: { uri: string };
  navigation?: unknown;
  style?: StyleProp<ViewStyle>;
  /** Gets messages of the cloud's own pages only. */
  onMessage?: (event: PageEvent) => void;
  /** Runs each time a page has finished loading: the moment to tell it something. */
  sendMessage?: () => void;
  onNavigationStateChange?: (state: WebViewNavigation) => void;
  /** Returns false to stop the page from opening that address. */
  onShouldStartLoadWithRequest?: (request: { url: string }) => boolean;
  onLoad?: () => void;
  onLoadEnd?: () => void;
  onError?: (description: string) => void;
  /** False: the screen knows that there is nothing to show. */
  isLoadingSuccess?: boolean;
  /** True: the screen is still preparing the page. */
  isConnectLoading?: boolean;
  mediaPlaybackRequiresUserAction?: boolean;
};

/**
 * Shows a web page, with a bar while it loads and a button to try again if it fails. Passes on messages from the
 * cloud's own pages only. Links to phone numbers and mail addresses open the phone's applications. The screen around it
 * can also ask for the button (`isLoadingSuccess` is false) or the bar (`isConnectLoading`).
 */
export function OvraWebView(props: Props) {
  const { ref, source, style, onMessage, sendMessage, isLoadingSuccess = true, isConnectLoading = false } = props;
  const view = useRef<WebViewHandle>(null);
  const state = useRef<WebViewNavigation>(undefined);
  const [isLoading, setLoading] = useState(true);
  const load = usePageLoad();
  const isPage = isWebAddress(source.uri);

  const noteState = useShownPage(() => ({ webViewIns: view.current, ref: view.current, navState: state.current }));
  const refresh = () => {
    load.forgetFailure();
    view.current?.reload();
  };
  useImperativeHandle(ref, () => ({
    postMessage: (text) => view.current?.postMessage(text),
    injectJavaScript: (script) => view.current?.injectJavaScript(script),
    newGoBack: () => {
      if (state.current?.canGoBack) return view.current?.goBack();
      // This only gives the status bar the colours of the screen below.
      gobackAndSetStatusBar();
      back();
    },
    refresh,
  }));

  const onNavigate = (navState: WebViewNavigation) => {
    state.current = navState;
    noteState();
    props.onNavigationStateChange?.(navState);
  };
  const mayLoad = (url: string) => {
    if (/^(tel|mailto|sms):/i.test(url)) {
      openLink(url).catch((error) => console.warn('nothing here takes the link', error));
      return false;
    }
    return props.onShouldStartLoadWithRequest?.({ url }) !== false;
  };

  return (
    <View style={[styles.frame, style]}>
      {isPage ? (
        <WebView
          ref={view}
          source={source}
          mediaPlaybackRequiresUserAction={props.mediaPlaybackRequiresUserAction}
          onMessage={(data, url) => {
            if (isCloudAddress(url)) onMessage?.({ nativeEvent: { data, url } });
          }}
          onNavigationStateChange={onNavigate}
          onShouldStartLoad={mayLoad}
          onLoadStart={() => {
            setLoading(true);
            props.onLoad?.();
          }}
          onLoadEnd={() => {
            setLoading(false);
            const hasLoaded = load.noteEnd();
            if (hasLoaded) sendMessage?.();
            props.onLoadEnd?.();
          }}
          onError={(description) => {
            load.noteFailure();
            props.onError?.(description);
          }}
        />
      ) : null}
      {!isPage || load.hasFailed || !isLoadingSuccess ? (
        <View style={fill}>
          <NoAccessView refresh={refresh} />
        </View>
      ) : null}
      {(isPage && isLoading) || isConnectLoading ? <LoadingBar /> : null}
    </View>
  );
}

const styles = StyleSheet.create({ frame: { flex: 1 } });
