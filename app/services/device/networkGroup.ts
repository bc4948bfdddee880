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

export const kestroGetNetworkGroup = deviceCommand((sid: Sid, host?: Host) => ({
  host,
  sid,
  method: 'acConfig.get',
  module: 'network_group',
  form: 'quiet',
  needsData: true,
  result: as<NetworkGroup>,
}));

/** A device may accept the document without returning data. Read it back then. */
export const kestroSetNetworkGroup = deviceCommand((host: Host, sid: Sid, document: NetworkGroup) => ({
  host,
  sid,
  method: 'acConfig.set',
  module: 'network_group',
  data: document,
  form: 'numbered',
}));
