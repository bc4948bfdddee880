import { PlainWebView, type PlainWebViewProps } from './PlainWebView';
import { WebViewStorage } from './WebViewStorage';

type Props = PlainWebViewProps & {
  /** Runs each time a page has finished loading. */
  _sendMessage?: () => void;
};

/** A page that is told something once it is there. */
export const CommonWebView2 = ({ _sendMessage, ...props }: Props) => (
  <PlainWebView
    {...props}
    keepState={({ canGoBack }) => WebViewStorage.setWebViewStorage({ canBack: canGoBack })}
    onLoaded={_sendMessage}
  />
);
