/** AP: the end at the recorder; CPE: the one at the cameras. */
export type BridgeRole = 'AP' | 'CPE';

export type BridgeDevice = {
  sn: string;
  /** In capitals, with colons. */
  mac: string;
  role: BridgeRole | (string & {});
  /** Its model. */
  deviceType?: string;
  /** What it took last; without one it has that of the factory. */
  pswd?: string;
  /** The last new one that was sent to it. Until an answer has told, it may have that. */
  sentPswd?: string;
  /** Where it stands. */
  deviceAliasName?: string;
  /** A text that is no address means that it gets one by DHCP. */
  ip?: string;
  pairCode?: string;
  softVersion?: string;
  hardVersion?: string;
  /** As the user reads them. */
  lock?: string;
  softLock?: string;
  /** Milliseconds. */
  createTime?: number;
  lstMTime?: number;
  channel?: string | number;
  band?: string;
  /** The addresses of the cameras behind it. */
  validCameraIP?: string[];
  isDelete?: boolean;
  /** Where earlier versions had them. */
  cameras?: string[];
};

/** Bridges that were paired: as a rule one at the recorder and those that are linked to it. */
export type BridgeGroup = {
  groupId: string;
  groupName: string;
  createTime: number;
  lstMTime: number;
  isDelete: boolean;
  devices: BridgeDevice[];
};

/** A project of older bridges. No cloud knows of it: this phone has the only copy. */
export type BridgeProject = {
  lnid: string;
  networkName: string;
  createTime: number;
  lstMTime: number;
  isDelete: boolean;
  hasSync: boolean;
  isBridgeProject: true;
  isOldVersion: true;
  groups: BridgeGroup[];
};

/** Where a bridge was found. */
export type BridgePlacement = Pick<BridgeProject, 'lnid' | 'networkName'> & Pick<BridgeGroup, 'groupId' | 'groupName'>;
