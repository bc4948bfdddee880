import { getShareNetworkList, type SharedGroup } from '#/services/cloud/networkSharing';
import { callInTenant } from '#/services/cloud/tenants';
import type { SyncRun } from './syncRun';

/** The networks that others share with the user; nothing when the cloud doesn't tell, or the run is over. */
export const readSharedList = async (run: SyncRun): Promise<SharedGroup[] | undefined> => {
  const reply = await callInTenant(run, getShareNetworkList);
  return !run.over && reply.success && Array.isArray(reply.groups) ? reply.groups : undefined;
};
