import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

/** Access points that distribute their clients among themselves. */
export type BalanceGroup = {
  groupName: string;
  /** By traffic ("flow") or by the number of clients. */
  mode: string;
  /** The load at which balancing starts. */
  startThr: number | string;
  /** The allowed difference between two access points. */
  abs: number | string;
  accessDenial: number | string;
  deviceList: { devSN: string; devMac: string }[];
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
