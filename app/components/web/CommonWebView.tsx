import { PlainWebView, type PlainWebViewProps } from './PlainWebView';

/** Pages that know nothing of web views post to their own window. */
const postToApplication = 'window.postMessage = (data) => window.ReactNativeWebView.postMessage(String(data));';

/** A page that talks to its screen. */
export const CommonWebView = (props: PlainWebViewProps) => (
  <PlainWebView
    {...props}
    loadScript={postToApplication}
    storageEntriesOf={(navState) => ({ canBack: !!navState?.canGoBack, navState })}
  />
);
