import { deviceCommand } from './deviceCommand';
import { withKind } from './deviceLists';

/** A device that the main device sees. */
export type Neighbor = {
  devSN: string;
  devMac: string;
  deviceType: string;
  product: string;
  networkId: string;
  networkName: string;
  groupId: string;
  groupName?: string;
  hostName?: string;
  ip: string;
  software: string;
};

export const neighborRow = {
  method: 'devSta.get',
  module: 'neighbor',
  form: 'guarded',
  expired: false,
  fallback: 'utils.neighborFail',
  needsData: true,
  result: (data: { neighbor?: Neighbor[] }) => ({ ...data, neighbor: data.neighbor?.map(withKind) }),
} as const;

export const kestroNeighborUrl = deviceCommand(neighborRow);
