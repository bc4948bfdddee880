import { gobackAndSetStatusBar } from '#/core/helpers/goBack';
import { back } from '#/core/navigation';
import { WebViewStorage } from './WebViewStorage';

/** For the header's arrow above a simple web view: goes back in the page's history, or leaves the screen. */
export const backFromPage = () => {
  const { canBack, webViewIns } = WebViewStorage.getWebViewStorage();
  if (canBack && webViewIns) return webViewIns.goBack();
  gobackAndSetStatusBar();
  back();
};
