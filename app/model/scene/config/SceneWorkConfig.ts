import type { VirtualDevice } from '#/services/cloud/topology';

// A network's scene as the application works on it. The cloud's own forms stand in `SceneCloudConfig.ts`.

type SceneItem = {
  key: string;
  /** Unique within a configuration. What comes with a scene lies below `udfineItemStartId`, what users add above. */
  keyId: number;
  /** The cloud's name for what it is; its abilities go by it. */
  businessType: string;
  workName: string;
  /** The network's devices can do it. */
  enable: boolean;
  /** A device that would carry it needs newer firmware. */
  needUpdate: boolean;
  /** Switched on. Only what is both enabled and open is set up on the devices. */
  isOpen: boolean;
};

/** Limits and guarantees in Mbps, whole numbers as text. */
export type FlowCfg = {
  /** False if the gateway has a limit or guarantee for it that is switched off. */
  enable: boolean;
  isLimit: boolean;
  /** "share": the limits hold for all addresses together; "per_ip": each address has its guarantee. */
  mode: string;
  downRate: string;
  upRate: string;
  downRateG: string;
  upRateG: string;
};

export type IpRange = {
  /** The gateway's or switch's own address in the VLAN. */
  ipaddr: string;
  /** The first address given out, if the network exists already. */
  first?: string;
  /** How many addresses are given out. */
  ipNum: string;
  netMask: string;
  /** The MAC of the interface with `ipaddr`; empty if it has none yet. */
  vuMac: string;
};

/** When a Wi-Fi is on the air. */
export type SsidSchedule = {
  tmngtName: string;
  /** "all": always; "def": at the times of `ssidTmngInfo`. */
  tmmode: string;
  ssidTmngInfo: object;
};

/** A device that carries an item. While a configuration is sent it is the switch's whole record. */
export type SelectedDevice = {
  serialNumber: string;
  /** Ports of a switch. */
  selectPortList?: number[];
  /** For each LAN port of a gateway 1 when it carries the VLAN, else 0. */
  vuPorts?: number[];
};

/** A Wi-Fi or a network of cables, with a VLAN and addresses of its own. */
export type SceneBusinessItem = SceneItem & {
  workType: 'wireless' | 'lineNet';
  /** "1" is the default VLAN. */
  vlan: string;
  wireCfg: {
    /** 1 is the main Wi-Fi, 8 that of the guests. A new item has none until it gets one. */
    wlanId?: number;
    ssidName: string;
    /** Empty: open. */
    ssidPassword: string;
  };
  lineNetCfg: { hasSelectOnePort: boolean };
  flowCfg: FlowCfg;
  ipRange: IpRange;
  /** Who gives out the addresses: the gateway or a switch. */
  dhcpPosition: 'GW' | 'SW';
  dhcpPoolSn: string;
  canGotoExtNet: boolean;
  canGotoOtherLan: boolean;
  tmngt?: SsidSchedule;
  devSelected: SelectedDevice[];
  virtualDevSelected?: VirtualDevice[];
  networkType?: string;
};

export type IptvItem = SceneItem & {
  key: 'iptv';
  vlan: string;
  lineNetCfg: { hasSelectOnePort: boolean };
  ipRange: IpRange;
  /** Access points whose own LAN port carries it. */
  kivSelected: string[];
  devSelected: SelectedDevice[];
  isOpenIgmp?: boolean;
};

export type LoopItem = SceneItem & {
  key: 'LoopSwitch';
  /** `isChosen`: the user has set `isOpenLoop`. The switch follows once the scene is applied. */
  onlineLoqList: { serialNumber: string; isOpenLoop: boolean; isChosen?: boolean }[];
};

export type SnoopingItem = SceneItem & {
  key: 'DhcpSnooping';
  enabledSwList: { serialNumber: string; isEnableDhcp: boolean }[];
};

export type ScheduleItem = SceneItem & { key: 'SsidTimeMng' };

/** The part of a business that concerns bandwidth control. */
export type FlowPolicyItem = Pick<
  SceneBusinessItem,
  'key' | 'keyId' | 'workName' | 'workType' | 'ipRange' | 'flowCfg'
> & {
  needUpdate?: boolean;
};

export type FlowItem = SceneItem & {
  key: 'flowCtrl';
  flowCfg: {
    /** What the Internet line carries, in Mbps as text. */
    totalDown: string;
    totalUp: string;
    flowUdp: { enable: boolean; list: FlowPolicyItem[] };
    flowApp: { enable: boolean; list: object[] };
  };
};

export type SceneApplicationItem = IptvItem | LoopItem | SnoopingItem | ScheduleItem | FlowItem;

type SceneFrame = {
  /** The scene for which the items were made, by its key in `allSceneList`. */
  sceneKey: string;
  sceneName: string;
  canAddSsid: boolean;
  canAddLineNet: boolean;
  /** More than one device can give out addresses. */
  canSetDhcpPostion: boolean;
};

/** What a scene begins with. */
export type SceneDefaultConfig = SceneFrame & {
  defaultWireItems: SceneBusinessItem[];
  defaultLineNetItems: SceneBusinessItem[];
  defaultApplications: SceneApplicationItem[];
};

/** What a network has. */
export type SceneWorkConfig = SceneFrame & {
  wirelessList: SceneBusinessItem[];
  lineNetList: SceneBusinessItem[];
  applicationList: SceneApplicationItem[];
  /** "normal": the network has no scene. */
  scene: string;
  /** How often the cloud has set the network up as a scene. */
  sceneConfigCount: number;
};
