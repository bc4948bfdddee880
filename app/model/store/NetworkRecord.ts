import type { Family } from '#/core/productTypes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { DeviceKindCounts, ProductTypeCount, TopoLayer, TopoType } from '#/model/topology/TopoLayer';
import type { BridgeNetworkId } from '#/services/device/bridges/bridgeDocuments';
import type { LanEntry, WanLine } from '#/services/device/wanLan';
import type { Ssid } from '#/services/device/wireless';

/** Whether a network is synchronised with the cloud. */
export type SyncStatus = 'NOSYNC' | 'SYNCOK' | 'SYNCERR' | 'DELETE';

/** The numbers of a network's devices, by family and state. */
export type MixSceneData = Record<`${Family}${'Online' | 'Offline' | 'NeverOnline' | 'Total'}`, number>;

/**
 * A network ("project" on screen). The store hands out its own records, so everybody who holds one sees a change at
 * once. It is stored with the next write of the record, or by `flushDb`. A field that was never set is absent.
 */
export type NetworkRecord = Partial<DeviceKindCounts> & {
  /** The local network id, the store's key. Never changes. */
  lnid: string;
  /** The id that the network's devices report, if `lnid` is a stand-in because the cloud gave none. */
  idAtDevices?: string;
  /** Hidden until its owner signs in again. */
  isPutAway?: boolean;
  /** The local group id, "0" when there is none. */
  lgid?: string;
  networkName?: string;
  /** The name that the cloud gave at the last push, empty when it kept ours. */
  cloudResetName?: string;
  createTime?: number;
  /** When this phone has set up its router last. */
  setUpAt?: number;
  lastAccessTime?: number;

  mainDeviceSn?: string;
  /** The last known `mainDeviceSn`. It identifies a router after a reset. */
  lastMainSn?: string;
  mainProductClass?: string;
  mainProductType?: string;
  /** The main devices, online ones first. */
  masterList?: DeviceRecord[];
  /** The main devices that the cloud last listed. On site `masterList` holds only the device that answers. */
  mastersInCloud?: DeviceRecord[];
  /** The main device's web API when it is not at the default address. */
  mainDeviceUrl?: string;
  kestroUserName?: string;
  kestroPassword?: string;
  /** Another password that the devices may have: one that was sent without an answer, or an earlier one. */
  triedPassword?: string;
  /**
   * Older passwords, newest first. A device that missed a change, or doesn't accept the others' password, still has one
   * of them.
   */
  formerPasswords?: string[];
  /**
   * If the network has several main devices: the password that each has taken last, by serial number. See
   * `withAcceptedPassword`.
   */
  passwordsTaken?: Record<string, string>;
  kestroUserToken?: string;

  mainSsid?: string;
  ssidPassword?: string;
  encryptionMode?: string;
  fowardType?: string;
  ssidList?: Ssid[];
  wirelessConfigId?: string | number;
  /** The WAN line last written or read; the whole list after WAN and LAN were written together. */
  wanInfo?: WanLine | WanLine[];
  lanInfo?: LanEntry;
  /** "GMT+08:00", or a zone's name. */
  timezone?: string;
  timezoneConfigId?: number;
  /** `AC`: the network of an access controller. */
  businessType?: string;
  extraList?: { key: string; value: string }[];

  syncNimboStatus?: SyncStatus;
  syncNimboTime?: number;
  syncErrorMsg?: string;
  /** The status line of the network's card. */
  syncMsg?: string;
  /** The network's group in the cloud. A record that has one is never pushed again. */
  nimboGroupId?: number;
  nimboUserId?: string;
  tenantId?: number;
  tenantName?: string;
  /** Another user shared it. */
  isShared?: boolean;
  isTolvarDemo?: boolean;
  /** As the cloud sent it, on demonstration networks. */
  extendGroup?: unknown;
  privilegeMode?: unknown;

  productTypeCountList?: ProductTypeCount[];
  isBridgeProject?: boolean;
  /** What the network offers, as feature keys. */
  skills?: string[];
  mixSceneData?: MixSceneData;
  layers?: TopoLayer[];
  /** The devices of the gateway layer: the one that leads the network first, then by type. */
  gwLayerDevices?: DeviceRecord[];
  deviceList?: DeviceRecord[];
  /** The known smart switches and command-line routers. On site the main device lists only those that answer. */
  neighbors?: DeviceRecord[];
  topoType?: TopoType;
  phase?: string;
  staCount?: number;
  upRate?: number;
  downRate?: number;
  issueNum?: number;
  riskNum?: number;
  sceneType?: string;
  networkScene?: string;
  /** The kind of place that the user has chosen and the cloud doesn't know yet. */
  placeDue?: { scene: string; alias: string };
  routerQOSn?: string;

  isAppCreate?: boolean;
  isTunnelCreateNet?: boolean;
  createNetworkWay?: string;
  /** The network was created around a device that has not joined yet. */
  awaitsFirst?: boolean;
  ovraCreateNetworkTime?: number;
  ovraFirst?: boolean;
  itemClickNum?: number;
  enterNimboNetTimes?: number;
  enterNetTimes?: number;
  hasReadDeliverReport?: boolean;
  isCloseDeliverReportNotice?: boolean;
  closeSmartCheckNoticeTimestamp?: number;
  isCloseNpsRating?: boolean;
  noNoticeDefaultWifi?: boolean;
  showFindCameraTips?: boolean;
  isStrengthenNimbo?: boolean;
  lastLoqSn?: string;
  isOldVersion?: boolean;
  fromNimbo?: boolean;
  /** The bridge through which a bridge network was last reached. */
  deviceInfo?: { weburl?: string; kestroSid?: string; networkInfo?: BridgeNetworkId };
};
