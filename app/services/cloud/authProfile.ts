/*
 * Gathers the login, phone id, tenant and team from the store into one profile for analytics,
 * after making sure that a phone id exists and refreshing the default tenant.
 */
import { getUUID } from '#/core/helpers/ids';
import { appActions } from '#/core/store/actions';
import { isCurrentLogin } from '#/core/store/isCurrentLogin';
import { store } from '#/core/store/store';
import { setUserProfile } from '#/core/telemetry/trackEvent';
import { refreshDefaultTenant } from '#/services/cloud/tenants';

type TeamMembers = {
  team?: { teamName?: string; teamType?: string };
  teamMember?: { phone?: string; teamRole?: string };
};

/** Tells the analytics service which user and company use this phone. Does nothing if nobody is signed in. */
export const recordAuthProfile = async (): Promise<void> => {
  const { nimboAuth } = store.getState().app;
  if (!nimboAuth) return;
  if (!store.getState().app.phoneMac) store.dispatch(appActions.setPhoneMac(getUUID()));
  await refreshDefaultTenant();
  // The user may have signed out or changed while the tenant was loading; going on would mix two
  // users' data.
  if (!isCurrentLogin(nimboAuth)) return;

  // Reads the state again, since the phone id and the tenant may have been set since the first
  // read.
  const { app, userCenter } = store.getState();
  const { account, userFlag } = nimboAuth;
  // Without a tenant this is -1, and the profile then leaves `tenantId` out.
  const tenantId = app.defaultTenantId ?? -1;
  const members = userCenter.teamMembers as TeamMembers | null | undefined;
  const loginUserId = `${userFlag}_${account}_`;
  setUserProfile(loginUserId, {
    account,
    phoneMac: app.phoneMac,
    loginUserId,
    ...(tenantId > 0 ? { tenantId } : {}),
    ...(members
      ? {
          companyName: members.team?.teamName ?? '',
          recommendPhone: members.teamMember?.phone ?? '',
          workType: members.teamMember?.teamRole ?? '',
          commpanyType: members.team?.teamType ?? '',
        }
      : {}),
  });
};
