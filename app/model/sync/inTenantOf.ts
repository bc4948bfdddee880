import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';
import { waitSyncFinish } from './syncRun';

/** Works on a network in the cloud: in its tenant, or the user's own when it has none, and beside no synchronisation. */
export const inTenantOf = async <T>(network: Pick<NetworkRecord, 'tenantId'>, work: () => Promise<T>): Promise<T> => {
  await waitSyncFinish();
  return withTenant(network, work);
};
