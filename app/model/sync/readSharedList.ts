import { getShareNetworkList, type SharedGroup } from '#/services/cloud/networkSharing';
import { callInTenant } from '#/services/cloud/tenants';
import type { SyncRun } from './syncRun';

/** Returns the networks that others share with the user, or undefined if the cloud refuses or the run has ended. */
export const readSharedList = async (run: SyncRun): Promise<SharedGroup[] | undefined> => {
  const reply = await callInTenant(run, getShareNetworkList);
  return !run.over && reply.success && Array.isArray(reply.groups) ? reply.groups : undefined;
};
