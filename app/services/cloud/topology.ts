import { type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

/** A device in the tree that the cloud has collected from the devices' own tables. */
export type TopoNode = {
  name?: string;
  deviceType?: string;
  deviceSn?: string;
  productClass?: string;
  onlineStatus?: string;
  children?: TopoNode[] | null;
};

export const getRealTopoDataCloud = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: TopoNode | null }> => ({
    method: 'GET',
    route: route`/service/api/topology/info/${groupId}?access_token=`,
  }),
);

/** A device that the cloud knows only from its neighbours. `swType` "FOOL" is an unmanaged switch. */
export type VirtualDevice = {
  nodeSn: string;
  name: string;
  swType: string;
  parentSn: string;
  parentPort: string;
  parentPortId: number;
  parentProductType: string;
  childHasManager: boolean;
};

export const getVirtualDevList = cloudCall(
  (groupId: GroupId): CloudRequest<{ nodeList: VirtualDevice[] }> => ({
    method: 'GET',
    route: route`/service/api/topology/nodes?group_id=${groupId}&access_token=`,
    data: {},
    timeout: 15000,
    wait: 15000,
  }),
);
