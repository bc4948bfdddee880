import { ensureSuccess } from '#/core/changes/ensureSuccess';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { getShareNetworkList } from '#/services/cloud/networkSharing';
import { withTenant } from '#/services/cloud/tenants';

/** Whether the cloud lists the network among those that others share with the user. */
export const isFollowed = async ({ nimboGroupId }: NetworkRecord): Promise<boolean> => {
  const { groups } = await withTenant({}, () => ensureSuccess(getShareNetworkList()));
  return demandList(groups).some(({ groupId }) => groupId === nimboGroupId);
};
