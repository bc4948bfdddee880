import { deleteReports } from '#/components/web/downloads';
import { Constant } from '#/core/constants/Constant';
import { toast } from '#/core/helpers/toast';
import { reset } from '#/core/navigation';
import { appActions } from '#/core/store/actions';
import { store } from '#/core/store/store';
import { clearUserProfile } from '#/core/telemetry/trackEvent';
import { I18n } from '#/core/text/I18n';
import { queryClient } from '#/core/useRead';
import { networkStore } from '#/model/store/networkStore';
import { getOwner, isOwnedBy } from '#/model/store/ownership';

/**
 * Ends the login on this phone and deletes its data. The networks stay, and remain visible unless the user signs out
 * himself.
 */
export const endLogin = (isSigningOut = false): void => {
  if (Constant.isHomeApp()) store.dispatch(appActions.clearHomeNet());
  store.dispatch(appActions.clearAccount(isSigningOut));
  store.dispatch(appActions.clearAccountUserCenter());
  store.dispatch(appActions.clearAccountHome());
  // Screens read again, and show errors where a login is needed. They keep what they have read: the user may be typing
  // there.
  void queryClient.resetQueries({ predicate: ({ state }) => state.data === undefined });
  void queryClient.invalidateQueries();
  clearUserProfile();
};

/**
 * Opens the login, above the home screen if projects are left: on site they work without a login. The home editions
 * always have it below.
 */
export const openLogin = (): void => {
  const hasProjects = Constant.isHomeApp() || networkStore.queryNetwork({ filter: isOwnedBy(getOwner()) }).length > 0;
  reset([...(hasProjects ? [{ routeName: 'HomeTabs' as const }] : []), { routeName: 'Login' }]);
};

/** Tells that the login has expired. */
export const handleNoLogin = (): void => toast.showCenterTips(I18n.t('cloudCommon.sessionNotValid'));

/** Deletes what was read for the account. If the login has expired, this waits for the next user's login. */
export const forgetDetails = (): void => {
  store.dispatch(appActions.setLastNet({}));
  store.dispatch(appActions.clearAccountSwitch());
  store.dispatch(appActions.clearCloudDeviceList());
  store.dispatch(appActions.clearCloudStaList());
  void deleteReports();
  queryClient.removeQueries({ type: 'inactive' });
  void queryClient.resetQueries();
};
