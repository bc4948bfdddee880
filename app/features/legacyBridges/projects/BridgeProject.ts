/** AP: the end at the recorder; CPE: the one at the cameras. */
export type BridgeRole = 'AP' | 'CPE';

export type BridgeDevice = {
  sn: string;
  /** In capitals, with colons. */
  mac: string;
  role: BridgeRole | (string & {});
  /** Its model. */
  deviceType?: string;
  /** The last password that it accepted. Without one, it has the factory password. */
  pswd?: string;
  /** The last new password that was sent to it. Without an answer, the bridge may have it. */
  sentPswd?: string;
  /** Where it stands. */
  deviceAliasName?: string;
  /** Another text than an address means DHCP. */
  ip?: string;
  pairCode?: string;
  softVersion?: string;
  hardVersion?: string;
  /** As shown to the user. */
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
  /** The same, as stored by earlier versions. */
  cameras?: string[];
};

/** The bridges of one link: as a rule one at the recorder, and those linked with it. */
export type BridgeGroup = {
  groupId: string;
  groupName: string;
  createTime: number;
  lstMTime: number;
  isDelete: boolean;
  devices: BridgeDevice[];
};

/** A project of older bridges. This phone has the only copy. */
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

/** The project and the group of a bridge. */
export type BridgePlacement = Pick<BridgeProject, 'lnid' | 'networkName'> & Pick<BridgeGroup, 'groupId' | 'groupName'>;
