import { WebViewStorage } from '#/components/web/WebViewStorage';
import { getPressExitAppTimes, setPressExitAppTimes } from '#/core/helpers/exitPresses';
import { gobackAndSetStatusBar } from '#/core/helpers/goBack';
import { toast } from '#/core/helpers/toast';
import { back, currentNav, isOpen, type NavRoute, type NavState, navigationRef } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { exitApp, getAppName } from '#/platform/phone';

type BackParams = {
  backDisabled?: boolean;
  gobackCallBack?: () => void;
  /** The screen that closes, with all above it. Without it, only the one in front does. */
  gobackKey?: string;
};

const EXIT_WINDOW_MS = 10000;

/** Returns the routes on screen from the root down. */
const pathOf = (state: NavState): NavRoute[] => {
  const route = state.routes[state.index];
  if (!route) return [];
  return [route, ...(route.routes?.length ? pathOf(route as NavState) : [])];
};

/** Goes back in the history of the web page in front. Returns false if there is nothing to go back to. */
const goBackInPage = ({ routeName }: NavRoute): boolean => {
  const { navState, ref } = WebViewStorage.getWebViewStorage();
  const isPage = ['OvraViewCommon', 'NetDiagnosis'].includes(routeName);
  if (!isPage || !navState?.canGoBack || !ref?.goBack) return false;
  ref.goBack();
  return true;
};

/** Returns whether there is no screen to go back to. */
const isAtStart = (state: NavState, topRoute: NavRoute): boolean => {
  if (state.index > 0) return false;
  const innerState = navigationRef.getRootState()?.routes[state.index]?.state;
  return innerState ? innerState.type === 'tab' || !innerState.index : topRoute.routeName === 'Login';
};

/** Ends the application at the second press within some seconds. Returns false if it does. */
const exitAtSecondPress = (): boolean => {
  if (getPressExitAppTimes() === 1) {
    exitApp();
    return false;
  }
  toast.showCenterTips(I18n.t('common.pressAgainToExit', { name: getAppName() }), 2000);
  setPressExitAppTimes(1);
  setTimeout(setPressExitAppTimes, EXIT_WINDOW_MS, 0);
  return true;
};

const backParamsOf = (route?: NavRoute) => (route?.params ?? {}) as BackParams;

/**
 * Goes back when the user presses the phone's back button: within the page, or to the one before, or as the page itself
 * has chosen in its route. On the first page, a second press leaves the application: then it returns false.
 */
export const handleHardwareBack = (): boolean => {
  const state = currentNav();
  const path = state ? pathOf(state) : [];
  const [topRoute] = path;
  if (!state || !topRoute) return true;
  store.dispatch(appActions.setUserHandsBackRouter(topRoute.routeName));
  if (goBackInPage(topRoute)) return true;
  if (isAtStart(state, topRoute)) return exitAtSecondPress();
  if (path.some((route) => backParamsOf(route).backDisabled)) return true;

  // Only colours the status bar for the page below.
  gobackAndSetStatusBar();
  const { gobackCallBack } = backParamsOf(topRoute);
  const { gobackKey } = backParamsOf(topRoute.routes?.length ? topRoute.routes[0] : topRoute);
  if (gobackCallBack) gobackCallBack();
  else back(gobackKey && isOpen(gobackKey) ? { key: gobackKey } : undefined);
  return true;
};
