import { gobackAndSetStatusBar } from '#/core/helpers/goBack';
import { back } from '#/core/navigation';
import { WebViewStorage } from './WebViewStorage';

/** The header's arrow on a screen with a simple web view: a step back in the page, or away when there is none. */
export const backFromPage = () => {
  const { canBack, webViewIns } = WebViewStorage.getWebViewStorage();
  if (canBack && webViewIns) return webViewIns.goBack();
  gobackAndSetStatusBar();
  back();
};
