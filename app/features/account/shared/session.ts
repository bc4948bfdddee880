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
 * Ends the login on this phone and forgets what was kept for it. The networks stay, and in sight unless the user signs out
 * himself.
 */
export const endLogin = (isSigningOut = false): void => {
  if (Constant.isHomeApp()) store.dispatch(appActions.clearHomeNet());
  store.dispatch(appActions.clearAccount(isSigningOut));
  store.dispatch(appActions.clearAccountUserCenter());
  store.dispatch(appActions.clearAccountHome());
  // Screens read anew, and say what they can't without him. What they have read stays meanwhile: he may be typing there.
  void queryClient.resetQueries({ predicate: ({ state }) => state.data === undefined });
  void queryClient.invalidateQueries();
  clearUserProfile();
};

/**
 * Opens the login, above the projects that an ended one has left in sight: on site they work without it. At home there is
 * always something below.
 */
export const openLogin = (): void => {
  const isLeft = Constant.isHomeApp() || networkStore.queryNetwork({ filter: isOwnedBy(getOwner()) }).length > 0;
  reset([...(isLeft ? [{ routeName: 'HomeTabs' as const }] : []), { routeName: 'Login' }]);
};

/** Says why the account is gone from the screens. */
export const handleNoLogin = (): void => toast.showCenterTips(I18n.t('cloudCommon.sessionNotValid'));

/** Forgets what was read for the account. After a login that has run out, the next user's does it. */
export const forgetDetails = (): void => {
  store.dispatch(appActions.setLastNet({}));
  store.dispatch(appActions.clearAccountSwitch());
  store.dispatch(appActions.clearCloudDeviceList());
  store.dispatch(appActions.clearCloudStaList());
  queryClient.removeQueries({ type: 'inactive' });
  void queryClient.resetQueries();
};
