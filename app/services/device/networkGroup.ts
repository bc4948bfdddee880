import { toNumberedFailure } from './DeviceError';
import { as, deviceCommand, type Host, type Sid } from './deviceCommand';
import type { Stamps } from './stamp';

/** Binds a main device to its network. */
export type NetworkGroup = Stamps & {
  networkId: string;
  networkName?: string;
  parentGroupId: string;
  version: string;
  groupInfo: { isDefault: string; deviceList: { devSN: string }[]; groupName?: string; groupId?: string }[];
};

const readNetworkGroup = deviceCommand((sid: Sid, host?: Host) => ({
  host,
  sid,
  method: 'acConfig.get',
  module: 'network_group',
  form: 'guarded',
  needsData: true,
  result: as<NetworkGroup>,
}));

/** Undefined if the device has no group, or doesn't answer. */
export const kestroGetNetworkGroup = (sid: Sid, host?: Host) => readNetworkGroup(sid, host).catch(() => undefined);

/** A device may accept the document without returning data. Read it back then. */
export const kestroSetNetworkGroup = deviceCommand((host: Host, sid: Sid, document: NetworkGroup) => ({
  host,
  sid,
  method: 'acConfig.set',
  module: 'network_group',
  data: document,
  form: 'record',
  failure: toNumberedFailure,
}));
