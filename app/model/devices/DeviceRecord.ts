import type { BridgeLink } from './bridgeQuality';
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
  /** The address in the cloud's view of the network. */
  cpeIp?: string;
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
  /** The session at a smart switch. */
  kestroUserToken?: string;
  /** A new router's password, and another one that it may have. */
  webPassword?: string;
  triedPassword?: string;
  /** Whether the device has the settings that the cloud has sent it. */
  confSyncTypeDesc?: string;
  ssidList?: { ssid?: string }[];
  /** Of a wireless bridge. */
  bridgeQuality?: BridgeLink['bridgeQuality'];
  /** The port of the camera about which an alarm has opened the device's page. */
  IPCWarnPort?: string;

  // What on-site lists call the fields above.
  product?: string;
  deviceType?: string;
  name?: string;
  hostName?: string;
  ip?: string;
  software?: string;
  hardware?: string;
  status?: string;
};
