import { Constant } from '#/core/constants/Constant';
import { store } from '#/core/store/store';
import { getUserActivateState } from '#/features/account';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { inTenantOf } from '#/model/sync/inTenantOf';
import { syncNetworks } from '#/model/sync/syncNetworks';
import { isSyncing } from '#/model/sync/syncRun';

const LOGGED_OUT = 1070;

/**
 * Runs `work` on a network in the cloud, in its owner's tenant and with no synchronisation beside it. Gives nothing when
 * the account turns out to be locked: the application is then on its way to the login.
 */
export const inCloud = async <T>(network: Pick<NetworkRecord, 'tenantId'>, work: () => Promise<T>) => {
  const { nimboAuth } = store.getState().app;
  if (Constant.isIntlVersion() && nimboAuth && !nimboAuth.isActivate) {
    if ((await getUserActivateState()).code === LOGGED_OUT) return undefined;
  }
  return inTenantOf(network, work);
};

/** For work that cuts a synchronisation short while the list stays in sight: it is taken up again afterwards. */
export const thenSyncOn = async <T>(work: () => Promise<T>): Promise<T> => {
  const wasSyncing = isSyncing();
  try {
    return await work();
  } finally {
    if (wasSyncing) void syncNetworks();
  }
};
