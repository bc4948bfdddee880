import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { getShareNetworkList } from '#/services/cloud/networkSharing';
import { callInTenant } from '#/services/cloud/tenants';

/** Whether the cloud lists the network among those that others share with the user. Undefined when it doesn't say. */
export const isFollowed = async ({ nimboGroupId }: NetworkRecord): Promise<boolean | undefined> => {
  const { success, groups } = await callInTenant({}, getShareNetworkList);
  return success && Array.isArray(groups) ? groups.some(({ groupId }) => groupId === nimboGroupId) : undefined;
};
