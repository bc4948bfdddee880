import { type RefObject, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { View } from 'react-native';
import { reachable } from '../simulatedPhone';
import { frameStyle } from './frameStyle';
import type { WebViewProps } from './types';

export type * from './types';

/** Gives a page the object with which it sends messages to the application, as in every web view of a phone. */
const bridgeScript = `window.ReactNativeWebView ??= { postMessage: (text) => parent.postMessage(String(text), '*') };`;

const originOf = (source: WebViewProps['source']) =>
  'uri' in source ? new URL(reachable(source.uri), location.href).origin : location.origin;

/** Returns whether the view is or was on the screen. */
const useIsSeen = (view: RefObject<View | null>) => {
  const [isSeen, setSeen] = useState(typeof IntersectionObserver === 'undefined');
  useEffect(() => {
    if (isSeen) return;
    const observer = new IntersectionObserver((changes) => setSeen(changes.some((change) => change.isIntersecting)));
    // In a browser, a view is an element.
    observer.observe(view.current as unknown as Element);
    return () => observer.disconnect();
  }, [isSeen, view]);
  return isSeen;
};

/**
 * Shows a web page or HTML text in a frame of the browser. A page of another origin can post messages to this one, but
 * takes no scripts and doesn't reveal its address.
 */
export function WebView(props: WebViewProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const latest = useRef(props);
  latest.current = props;
  const { ref, source, style, backgroundColor, scrollEnabled = true } = props;
  const view = useRef<View>(null);
  const isSeen = useIsSeen(view);

  const run = (script: string) => {
    try {
      (frame.current?.contentWindow as (Window & { eval(text: string): void }) | null)?.eval(script);
    } catch (error) {
      console.warn('web view', error);
    }
  };

  /**
   * Returns whether there is a page to go back to in the frame. Asks the browser, whose own back button goes back there,
   * too. A page of another origin and older browsers don't tell: the application's “Back” then closes the screen.
   */
  const canGoBack = () => !!frame.current?.contentDocument?.defaultView?.navigation?.canGoBack;

  useImperativeHandle(ref, () => ({
    injectJavaScript: run,
    postMessage: (text) => frame.current?.contentWindow?.postMessage(text, originOf(latest.current.source)),
    reload: () => {
      const { current } = frame;
      // No script runs in a page that didn't load or has another origin.
      if (current?.contentDocument) run('location.reload()');
      else current?.setAttribute('src', current.src);
    },
    goBack: () => {
      if (canGoBack()) run('history.back()');
    },
  }));

  useEffect(() => {
    const reportMessage = ({ source, data, origin }: MessageEvent) => {
      if (source === frame.current?.contentWindow && typeof data === 'string') latest.current.onMessage?.(data, origin);
    };
    window.addEventListener('message', reportMessage);
    latest.current.onLoadStart?.();
    return () => window.removeEventListener('message', reportMessage);
  }, []);

  /**
   * Runs when the frame has loaded a page, and reports the page's address. A page of the application itself also gets
   * the object with which it sends messages, and the scripts of `injectedJavaScript`; `onShouldStartLoad` can keep it
   * from opening a link. If such a page didn't load, reports an error instead.
   */
  const onLoad = () => {
    const { injectedJavaScript, onError, onLoadEnd, onNavigationStateChange } = latest.current;
    const page = frame.current?.contentDocument;
    // The browser's own error page can't be read, like any page of another origin. So only pages of our own show a
    // failure.
    if (!page && originOf(latest.current.source) === location.origin) {
      onError?.('The page did not load');
      return onLoadEnd?.();
    }
    if (page) {
      run(bridgeScript);
      if (injectedJavaScript) run(injectedJavaScript);
      page.addEventListener('click', (event) => {
        const link = (event.target as Element | null)?.closest?.('a');
        if (link?.href && latest.current.onShouldStartLoad?.(link.href) === false) event.preventDefault();
      });
    }
    onLoadEnd?.();
    onNavigationStateChange?.({
      url: page?.location.href ?? ('uri' in source ? source.uri : ''),
      title: page?.title ?? '',
      canGoBack: canGoBack(),
      loading: false,
    });
  };

  const content =
    'uri' in source ? { src: reachable(source.uri) } : { srcDoc: `<script>${bridgeScript}</script>${source.html}` };
  return (
    <View ref={view} style={[frameStyle(style), backgroundColor !== undefined && { backgroundColor }]}>
      {/* HTML text is drawn by the same processor as the application, and would hold up presses: charts, for example. */}
      {'uri' in source || isSeen ? (
        <iframe
          ref={frame}
          title="page"
          {...content}
          onLoad={onLoad}
          allow="autoplay; fullscreen"
          scrolling={scrollEnabled ? undefined : 'no'}
          style={{ border: 0, flex: 1, width: '100%', height: '100%' }}
        />
      ) : null}
    </View>
  );
}
