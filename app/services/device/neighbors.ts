import { deviceCommand } from './deviceCommand';
import { withKind } from './deviceLists';

/** A device that the main device sees; more fields than these. */
export type Neighbor = {
  devSN: string;
  devMac: string;
  deviceType: string;
  product: string;
  networkId: string;
  networkName: string;
  groupId: string;
  ip: string;
  software: string;
  [field: string]: unknown;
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
