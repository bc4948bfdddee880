import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { withTenant } from '#/services/cloud/tenants';
import { waitSyncFinish } from './syncRun';

/** Works on a network in the cloud: in its tenant, and beside no synchronisation. */
export const inTenantOf = async <T>(network: NetworkRecord, work: () => Promise<T>): Promise<T> => {
  await waitSyncFinish();
  return withTenant(network, work);
};
