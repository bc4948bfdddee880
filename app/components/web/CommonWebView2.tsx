import { PlainWebView, type PlainWebViewProps } from './PlainWebView';

type Props = PlainWebViewProps & {
  /** Runs each time a page has finished loading. */
  _sendMessage?: () => void;
};

/** A page that is told something once it has loaded. */
export const CommonWebView2 = ({ _sendMessage, ...props }: Props) => (
  <PlainWebView {...props} storageEntriesOf={(state) => ({ canBack: !!state?.canGoBack })} onLoaded={_sendMessage} />
);
