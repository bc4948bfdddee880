import { Constant } from '#/core/constants/Constant';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { clearUserProfile } from '#/core/telemetry/trackEvent';
import { queryClient } from '#/core/useRead';

/** Ends the login on this phone and forgets what was kept for it. The networks stay. */
export const endLogin = (): void => {
  if (Constant.isHomeApp()) store.dispatch(appActions.clearHomeNet());
  store.dispatch(appActions.clearAccount());
  store.dispatch(appActions.clearAccountUserCenter());
  store.dispatch(appActions.clearAccountHome());
  // What screens have read belongs to who was signed in.
  queryClient.clear();
  clearUserProfile();
};
