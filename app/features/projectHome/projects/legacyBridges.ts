import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** A project of the earlier wireless bridges. It is on this phone only; the list treats it like a network. */
export type BridgeProject = Pick<NetworkRecord, 'lnid' | 'networkName' | 'createTime'> & {
  isBridgeProject: true;
  isOldVersion: true;
};

type LegacyBridges = {
  /** Until then the list is empty. */
  load: () => Promise<void>;
  list: () => BridgeProject[];
  addListener: (event: 'change', listener: () => void) => { remove: () => void };
  nbDbdeleteProject: (lnid: string) => unknown;
  /** `groupId`: null for all groups. */
  nbDbGetDeviceNumberByProject: (lnid: string, groupId: string | null, role: 'AP' | 'CPE') => number;
};

/** The store of these projects. Empty until their area is connected. */
export const legacyBridges: LegacyBridges = {
  load: async () => {},
  list: () => [],
  addListener: () => ({ remove: () => {} }),
  nbDbdeleteProject: () => {},
  nbDbGetDeviceNumberByProject: () => 0,
};

export const connectLegacyBridges = (source: LegacyBridges) => Object.assign(legacyBridges, source);
