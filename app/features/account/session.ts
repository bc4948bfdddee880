import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { clearUserProfile } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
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

/** Says why the account is gone from the screens. */
export const handleNoLogin = (): void => toast.showCenterTips(I18n.t('cloudCommon.sessionNotValid'));

/** Forgets what was read of the account's devices. After a login that has run out, the next login does it. */
export const forgetDetails = (): void => {
  store.dispatch(appActions.clearAccountSwitch());
  store.dispatch(appActions.clearCloudDeviceList());
  store.dispatch(appActions.clearCloudStaList());
};
