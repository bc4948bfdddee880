import type { Ref } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';

export type WebViewHandle = {
  /** Runs a script in the page. */
  injectJavaScript(script: string): void;
  /** Sends the page a "message" event: on Android to its document, elsewhere to its window. */
  postMessage(text: string): void;
  reload(): void;
  goBack(): void;
};

export type WebViewNavigation = { url: string; title: string; canGoBack: boolean; loading: boolean };

export type WebViewProps = {
  ref?: Ref<WebViewHandle>;
  source: { uri: string; headers?: Record<string, string> } | { html: string };
  style?: StyleProp<ViewStyle>;
  /** The colour behind pages without a background; "transparent" shows the screen below. */
  backgroundColor?: string;
  /** False: the page itself never scrolls. */
  scrollEnabled?: boolean;
  /** What the page hands to `window.ReactNativeWebView.postMessage`, and the address it came from. */
  onMessage?: (text: string, url: string) => void;
  /** Runs once when a page has loaded. */
  injectedJavaScript?: string;
  onLoadStart?: () => void;
  onLoadEnd?: () => void;
  onError?: (description: string) => void;
  onNavigationStateChange?: (navigation: WebViewNavigation) => void;
  /** False keeps the page from going there. A browser can veto only what begins in pages of the same origin. */
  onShouldStartLoad?: (url: string) => boolean;
  /** False: films start without a tap. */
  mediaPlaybackRequiresUserAction?: boolean;
};
