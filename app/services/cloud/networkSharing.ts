import { type CloudRequest, cloudCall, route } from '#/services/cloud/cloudCall';

type Id = string | number;

export type SharedGroup = {
  groupId: number;
  lnid?: string;
  lgid?: string;
  groupName: string;
  tenantId: number;
  tenantName?: string;
  timezone?: string;
  businessType?: string;
  createTime?: number;
  /** The network's scene. */
  netOptimizeType?: string;
  /** Only demonstration networks have it. */
  extendGroup?: unknown;
  devTypeDetail?: { productType: string; onCount: number; offCount: number; totalCount: number }[];
};

/** The networks that others share with the user. */
export const getShareNetworkList = cloudCall(
  (): CloudRequest<{ groups: SharedGroup[] }> => ({
    method: 'GET',
    route: '/service/api/network/cooperate/share/list?access_token=',
  }),
);

/** Hands a network over to another account. */
export const sendNetToOther = cloudCall((transfer: { groupId: number; account: string }) => ({
  method: 'POST',
  route: '/service/api/network/cooperate/transfer?access_token=',
  data: transfer,
}));

/** Stops following a network that another user shared. */
export const cancelShareNet = cloudCall((groupId: Id) => ({
  method: 'DELETE',
  route: route`/service/api/network/cooperate/share/unfollow?group_id=${groupId}&access_token=`,
}));

/** A user who holds rights on a network. */
export type Manager = { userId: Id; userName: string; userAliasName?: string };

export const getPrivilegeManage = cloudCall(
  (groupId: Id): CloudRequest<{ managers: Manager[] }> => ({
    method: 'GET',
    route: route`/service/api/group/privilege/${groupId}?access_token=`,
    mayLack: ['managers'],
  }),
);

export const editPrivilege = cloudCall((groupId: Id, userId: Id, operation: string) => ({
  method: 'POST',
  route: '/service/api/group/privilege/operation?access_token=',
  data: { groupId, userId, operation },
}));

export const delPrivilege = cloudCall((groupId: Id, userId: Id) => ({
  method: 'DELETE',
  route: route`/service/api/group/privilege?user_id=${userId}&group_id=${groupId}&access_token=`,
}));

/** The current user's own right on the network. */
export const getPrivilegeMode = cloudCall(
  (groupId: Id): CloudRequest<{ privilege: 'READ' | 'WRITE' }> => ({
    method: 'GET',
    route: route`/service/api/group/privilege/state/${groupId}?access_token=`,
  }),
);
