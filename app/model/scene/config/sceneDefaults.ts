import { Constant } from '#/core/constants/Constant';
import { I18n } from '#/core/text/I18n';
import type {
  FlowItem,
  IptvItem,
  LoopItem,
  SceneBusinessItem,
  SceneDefaultConfig,
  ScheduleItem,
  SnoopingItem,
  SsidSchedule,
} from './SceneWorkConfig';

// Names follow the current language. In a copy, they keep the language in which it was made.

// Values of `keyId`. Ports are marked with the `keyId` of their item plus ten. The `keyId` of a new item becomes its
// VLAN and a part of its address. Up to eight Wi-Fis that a network had before take the numbers from the first one on.
export const defaultWirelessStartId = 2;
const FIRST_WIRED = 10;
const FIRST_APPLICATION = 12;
/** Items from here on were added by users, who can rename and delete them. */
export const udfineItemStartId = 20;

/** The VLAN of a gateway's free ports. */
export const INNER_VLAN = 233;
export const IPTV_VLAN = 244;
/** Identifies the IPTV VLAN in all languages. */
export const IPTV_NAME = 'IPTV';
/** Returns a name for the VLAN of a Wi-Fi that can't be confused with that of television. */
export const wifiVlanName = (name: string) => (name === IPTV_NAME ? `${name} Wi-Fi` : name);

/** The lengths of masks that can be chosen. */
export const netMaskList = ['30', '29', '28', '27', '26', '25', '24', '23', '22', '21', '20', '19', '18', '17', '16'];

/** The DNS server that clients of a new VLAN are told. */
export const sceneDns = () => Constant.publicDns();

/** The hours of a Wi-Fi that is always on. */
export const alwaysOn = (): SsidSchedule => ({
  tmngtName: I18n.t('pageSsidTime.allTime'),
  tmmode: 'all',
  ssidTmngInfo: {},
});

const switchedOff = { enable: true, needUpdate: false, isOpen: false };

const business = (vlan: number) => ({
  ...switchedOff,
  vlan: `${vlan}`,
  wireCfg: { ssidName: '', ssidPassword: '' },
  lineNetCfg: { hasSelectOnePort: false },
  flowCfg: { enable: true, isLimit: false, mode: 'share', downRate: '1000', upRate: '100', downRateG: '', upRateG: '' },
  ipRange: { ipaddr: `192.168.${vlan}.1`, ipNum: '254', netMask: '255.255.255.0', vuMac: '' },
  dhcpPosition: 'GW' as const,
  dhcpPoolSn: '',
  canGotoExtNet: true,
  canGotoOtherLan: true,
  devSelected: [],
});

/** The defaults of a new Wi-Fi. */
export const defaultWireItem: SceneBusinessItem = {
  ...business(udfineItemStartId),
  key: 'user_define_wireless',
  keyId: udfineItemStartId,
  businessType: 'ssid_set',
  workType: 'wireless',
  workName: '',
  get tmngt() {
    return alwaysOn();
  },
};

/** The defaults of a new wired network. */
export const defaultLineNetItem: SceneBusinessItem = {
  ...business(udfineItemStartId),
  key: 'user_define_lineNet',
  keyId: udfineItemStartId,
  businessType: 'vlan_set',
  workType: 'lineNet',
  workName: '',
};

const wireless = (key: string, position: number, wlanId: number, vlan: number, name: string): SceneBusinessItem => ({
  ...business(vlan),
  key,
  keyId: defaultWirelessStartId + position,
  businessType: 'ssid_set',
  workType: 'wireless',
  wireCfg: { wlanId, ssidName: '', ssidPassword: '' },
  get workName() {
    return I18n.t(name);
  },
  get tmngt() {
    return alwaysOn();
  },
});

const wired = (key: string, position: number, vlan: number, name: string): SceneBusinessItem => ({
  ...business(vlan),
  key,
  keyId: FIRST_WIRED + position,
  businessType: 'vlan_set',
  workType: 'lineNet',
  get workName() {
    return I18n.t(name);
  },
});

const iptv: IptvItem = {
  ...switchedOff,
  key: 'iptv',
  keyId: FIRST_APPLICATION,
  businessType: 'iptv',
  workName: IPTV_NAME,
  vlan: `${IPTV_VLAN}`,
  lineNetCfg: { hasSelectOnePort: false },
  ipRange: { ipaddr: `192.168.${IPTV_VLAN}.1`, ipNum: '3', netMask: '255.255.255.252', vuMac: '' },
  kivSelected: [],
  devSelected: [],
};

const loop: LoopItem = {
  ...switchedOff,
  key: 'LoopSwitch',
  keyId: FIRST_APPLICATION + 1,
  businessType: 'LoopSwitch',
  get workName() {
    return I18n.t('toolkit.loopState');
  },
  onlineLoqList: [],
};

const snooping: SnoopingItem = {
  ...switchedOff,
  key: 'DhcpSnooping',
  keyId: FIRST_APPLICATION + 2,
  businessType: 'dhcp_snooping',
  get workName() {
    return I18n.t('NetDevDhcpSnooping.title');
  },
  enabledSwList: [],
};

const schedule: ScheduleItem = {
  ...switchedOff,
  key: 'SsidTimeMng',
  keyId: FIRST_APPLICATION + 3,
  businessType: 'SsidTimeMng',
  get workName() {
    return I18n.t('sceneConfig.ssidTimes');
  },
};

const flow: FlowItem = {
  ...switchedOff,
  key: 'flowCtrl',
  keyId: FIRST_APPLICATION + 4,
  businessType: 'flowCtrl',
  get workName() {
    return I18n.t('sceneConfig.flowControl');
  },
  flowCfg: {
    totalDown: '1000',
    totalUp: '100',
    flowUdp: { enable: true, list: [] },
    flowApp: { enable: true, list: [] },
  },
};

/**
 * The defaults of every scene, without the cloud's own values for it. Take a copy: `structuredClone(allSceneConfig)`.
 */
export const allSceneConfig: SceneDefaultConfig = {
  sceneKey: 'customize',
  sceneName: '',
  canAddSsid: true,
  canAddLineNet: true,
  canSetDhcpPostion: false,
  defaultWireItems: [
    Object.assign(wireless('defaultWire', 0, 1, 1, 'sceneConfig.mainWifi'), { isOpen: true }),
    wireless('guestWire', 1, 8, 80, 'netInfo.guestWifi'),
  ],
  defaultLineNetItems: [wired('officeLine', 0, 60, 'scene.office'), wired('monitorLine', 1, 70, 'scene.monitorVlan')],
  defaultApplications: [iptv, loop, snooping, schedule, flow],
};
