/**
 * One device of a network. Beside the fields named here a record carries every field of the cloud's or the device's
 * item that it was made from.
 */
export type DeviceRecord = {
  /** The key by which records are matched everywhere. */
  serialNumber: string;
  /** The product kind in capitals: `VUX`, `KIV`, `LOQ`, `GATEWAY` … */
  productType: string;
  /** The model. */
  productClass: string;
  /** The broad kind: `AP`, `GATEWAY`, `SWITCH`, `AC`, `QO`. */
  commonType?: string;
  /** Decides the topology layer: `ROUTER`, `AC`, `SWITCH`, `AP`, `wiredBridge`, `wirelessBridge`, `PYK`, `UNKNOWN`. */
  devMode: string;
  /** `ON`, `OFF`, `NEVER_ONLINE`, or the cloud's `Unauthorized`, which counts as not online. */
  onlineStatus: string;
  /** With `Unauthorized`: why the device's password needs checking. */
  statusVU?: string;
  aliasName?: string;
  localIp?: string;
  mac?: string;
  hardwareVersion?: string;
  softwareVersion?: string;
  recommendSoftwareVersion?: string;
  /** The cloud doesn't tell whether there is newer firmware. */
  isUpgradeUnread?: boolean;
  /** What the device itself holds about its network; `networkId` is the network's `lnid`. */
  networkId?: string;
  networkName?: string;
  groupId?: string;
  groupName?: string;
  role?: string;
  /** `FIT`: managed by an access controller. */
  apMode?: string;
  band?: string;
  channel?: string;
  chutil?: string;
  channf?: string;
  staNum?: number | string;
  startTime?: number | string;
  firstOnLineTime?: number | string;
  /** From the cloud, when asked for. */
  staNums?: number;
  channels?: string;
  /** Radio MACs of a home wireless bridge. */
  g2Bssid?: string;
  g5Bssid?: string;
  /** The phone is joined to this very device. */
  isDirect?: boolean;
  /** The last session at this device. */
  kestroSid?: string;
  [sourceField: string]: unknown;
};
