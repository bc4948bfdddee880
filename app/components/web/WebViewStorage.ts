import type { WebViewHandle, WebViewNavigation } from '#/platform/webView';

export type WebViewRecord = {
  webViewIns?: WebViewHandle | null;
  /** The same, but only if the phone's back button steps through the page's history. */
  ref?: WebViewHandle | null;
  canBack?: boolean;
  navState?: Partial<WebViewNavigation>;
};

let record: WebViewRecord = {};

/** What the headers, the back button and the share functions know of the page on screen. */
export const WebViewStorage = {
  setWebViewStorage: (entries: WebViewRecord) => {
    record = { ...record, ...entries };
  },
  getWebViewStorage: (): WebViewRecord => record,
  clearWebViewStorage: () => {
    record = {};
  },
};
