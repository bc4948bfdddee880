import { WebViewStorage } from '#/components/web/WebViewStorage';
import { getPressExitAppTimes, setPressExitAppTimes } from '#/core/helpers/exitPresses';
import { gobackAndSetStatusBar } from '#/core/helpers/goBack';
import { toast } from '#/core/helpers/toast';
import { back, currentNav, isOpen, type NavRoute, type NavState, navigationRef } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { I18n } from '#/core/text/I18n';
import { exitApp, getAppName } from '#/platform/phone';

type BackParams = { backDisabled?: boolean; gobackCallBack?: () => void; gobackKey?: string };

const EXIT_WINDOW_MS = 10000;

/** The routes on screen from the root down. */
const pathOf = (state: NavState): NavRoute[] => {
  const route = state.routes[state.index];
  if (!route) return [];
  return [route, ...(route.routes?.length ? pathOf(route as NavState) : [])];
};

/** Handles the phone's back button. If it returns false, the phone leaves the application. */
export const handleHardwareBack = (): boolean => {
  const state = currentNav();
  const path = state ? pathOf(state) : [];
  const [top] = path;
  if (!state || !top) return true;
  store.dispatch(appActions.setUserHandsBackRouter(top.routeName));

  const { navState, ref } = WebViewStorage.getWebViewStorage();
  if (['OvraViewCommon', 'NetDiagnosis'].includes(top.routeName) && navState?.canGoBack && ref?.goBack) {
    ref.goBack();
    return true;
  }

  const inside = navigationRef.getRootState()?.routes[state.index]?.state;
  const atStart = inside ? inside.type === 'tab' || !inside.index : top.routeName === 'Login';
  if (state.index === 0 && atStart) {
    if (getPressExitAppTimes() === 1) {
      exitApp();
      return false;
    }
    toast.showCenterTips(I18n.t('common.pressAgainToExit', { name: getAppName() }), 2000);
    setPressExitAppTimes(1);
    setTimeout(setPressExitAppTimes, EXIT_WINDOW_MS, 0);
    return true;
  }

  const params = (top.params ?? {}) as BackParams;
  if (path.some((route) => (route.params as BackParams | undefined)?.backDisabled)) return true;
  gobackAndSetStatusBar();
  const { gobackKey } = top.routes?.length ? ((top.routes[0]?.params ?? {}) as BackParams) : params;
  if (params.gobackCallBack) params.gobackCallBack();
  else back(gobackKey && isOpen(gobackKey) ? { key: gobackKey } : undefined);
  return true;
};
