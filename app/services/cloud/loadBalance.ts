import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

/** Access points that share their clients out among them. */
export type BalanceGroup = {
  groupName: string;
  /** By traffic ("flow") or by the number of clients. */
  mode: string;
  /** The load at which they begin, and the difference between two of them that they allow. */
  startThr: number | string;
  abs: number | string;
  accessDenial: number | string;
  deviceList: { devSN: string; devMac: string }[];
  [field: string]: unknown;
};

const groups = (groupId: GroupId) => route`/service/api/hov/ap_lb/conf?group_id=${groupId}&access_token=`;

export const getStaLoadBalanceList = cloudCall(
  (groupId: GroupId): CloudRequest<{ groupInfo: BalanceGroup[] }> => ({
    method: 'GET',
    route: groups(groupId),
    timeout: 30000,
    mayLack: ['groupInfo'],
  }),
);

export const addOrUpdateStaLoadBalanceGroup = cloudCall((groupId: GroupId, group: BalanceGroup) => ({
  method: 'PUT',
  route: groups(groupId),
  data: group,
}));

export const deleteStaLoadBalanceGroup = cloudCall((groupId: GroupId, groupNameList: string[]) => ({
  method: 'DELETE',
  route: groups(groupId),
  data: { groupNameList },
}));
