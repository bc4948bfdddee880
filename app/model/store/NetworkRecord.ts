import type { Family } from '#/core/productTypes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { DeviceKindCounts, ProductTypeCount, TopoLayer, TopoType } from '#/model/topology/TopoLayer';
import type { Ssid } from '#/services/device/wireless';

/** Where a network stands between the phone and the cloud. */
export type SyncStatus = 'NOSYNC' | 'SYNCOK' | 'SYNCERR' | 'DELETE';

/** How many devices of each family a network mixes. */
export type MixSceneData = Record<`${Family}${'Online' | 'Offline' | 'NeverOnline' | 'Total'}`, number>;

/**
 * One network ("project" on screen). The store hands out its own records: what is changed on one is seen by every
 * holder at once, and reaches storage with the next write or `flushDb`. A field that was never set is absent.
 */
export type NetworkRecord = Partial<DeviceKindCounts> & {
  /** The local network id, the store's key. Never changes. */
  lnid: string;
  /** The id that its devices have told, where the cloud gave none and `lnid` is a stand-in. */
  idAtDevices?: string;
  /** It waits out of sight for its owner. Somebody else may have a network of the same id meanwhile. */
  isPutAway?: boolean;
  /** The local group id, "0" when there is none. */
  lgid?: string;
  networkName?: string;
  /** The name that the cloud gave at the last push, empty when it kept ours. */
  cloudResetName?: string;
  createTime?: number;
  lastAccessTime?: number;

  mainDeviceSn?: string;
  /** The last one that it had. A router that was reset is known again by it. */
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
  /** Another one that devices may have: sent to them while nobody knows whether they took it, or from before. */
  triedPassword?: string;
  /** Older ones, the newest first: a device that was away at each change, or doesn't take it with the others, still has one. */
  formerPasswords?: string[];
  kestroUserToken?: string;

  mainSsid?: string;
  ssidPassword?: string;
  encryptionMode?: string;
  fowardType?: string;
  ssidList?: Ssid[];
  wirelessConfigId?: string | number;
  /** The WAN line last written or read; the whole list after WAN and LAN were written together. */
  wanInfo?: Record<string, unknown> | Record<string, unknown>[];
  lanInfo?: Record<string, unknown>;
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
  /** It was sent to the cloud, and none of the cloud's lists has named it since. */
  isSent?: boolean;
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
  /** Its smart switches and command-line routers, as the cloud last told of them. On site only those that answer are named. */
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
  /** The kind of place that was chosen here and that the cloud has still to be told. */
  placeDue?: { scene: string; alias: string };
  routerQOSn?: string;

  isAppCreate?: boolean;
  isTunnelCreateNet?: boolean;
  createNetworkWay?: string;
  /** It was begun around a device that has not joined yet. */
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
  deviceInfo?: { weburl?: string; kestroSid?: string; [field: string]: unknown };
};
