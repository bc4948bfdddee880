import type { WebViewHandle, WebViewNavigation } from '#/platform/webView';

export type WebViewRecord = {
  /** The page on screen; `ref` only when it is one whose history the back button of the phone steps through. */
  webViewIns?: WebViewHandle | null;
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
