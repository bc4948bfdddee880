import { Urls } from '#/core/constants/Urls';
import { tryLater } from '#/core/text/tryLater';
import { getAppVersion } from '#/platform/phone';
import { type CloudNetwork, type CloudRequest, cloudCall, type GroupId, route } from '#/services/cloud/cloudCall';

const slow = { timeout: 30000, wait: 30000 };

/** A VLAN of the network with its address pool. The gateway or a switch serves the pool. */
export type VlanPool = {
  vlanId: number;
  /** The business that uses it. */
  desc: string;
  /** "WIRELESS", "WIRED", "ALL" for both, "NO_USED" for neither. */
  networkType?: string;
  /** It came with the scene. */
  isSysDef?: boolean;
  /** The MAC of the gateway's interface. */
  vuxLanMac?: string;
  dhcpPoolEnable?: boolean;
  gwSviIpAddr?: string;
  gwSviMask?: string;
  gwDns?: string;
  gwDhcpIpStart?: string;
  gwDhcpIpEnd?: string;
  gwDhcpPoolSn?: string;
  swSviIpAddr?: string;
  swSviMask?: string;
  swDns?: string;
  swDhcpIpStart?: string;
  swDhcpIpEnd?: string;
  swDhcpPoolSn?: string;
  /** Sent when the interface moves to another network: the previous address and mask, with a blank between them. */
  oldNetwork?: string;
  /** Only read: the switches with ports in the VLAN. */
  swPortVlanSns?: string[];
  /** Only read: the unmanaged switches behind such ports. */
  virtualSns?: string[];
};

/** `everyInterface`: with the addresses of interfaces that have no pool. */
export const getSmartSceneVlanInfo = cloudCall(
  (groupId: GroupId, everyInterface?: boolean): CloudRequest<{ data: VlanPool[] }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/network/vlandhcpconf?group_id=${groupId}&all_intf_ips=${!!everyInterface}&access_token=`,
    data: {},
    ...slow,
  }),
);

/** The devices that can give out addresses. With more than one, a pool can move to a switch. */
export const getDhcpDeviceList = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: { serialNumber: string }[] }> => ({
    method: 'GET',
    route: route`/service/api/sceneconfv2/${groupId}/getdhcpabilitydevs?access_token=`,
    data: {},
    ...slow,
  }),
);

/**
 * Switches the balancing of a router's lines on or off. `program`: the key of the scene programme that makes the
 * change.
 */
export const configSmartSceneMllbStatus = cloudCall((sn: string, data: { enable: boolean }, program?: string) => ({
  method: 'POST',
  route: route`/service/api/smartscene/network/kov/mllb?sn=${sn}&enable=${!!data.enable}&smartscene_conf_type=${program}&access_token=`,
  data,
  ...slow,
}));

/** For each VLAN a mark for every LAN port of the gateway: "-1" untagged, "1" tagged, "0" no member. */
export const getSmartSceneVuPortVlan = cloudCall(
  (sn: string): CloudRequest<{ data: { vlan: number | string; port: string[] }[] }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/network/vu/portvlan?sn=${sn}&access_token=`,
    data: {},
    ...slow,
  }),
);

export type SwitchPortVlan = {
  /** Counts from 0. */
  port: number;
  isAutoRecognition: boolean;
  isUplink: boolean;
};

export const getSmartSceneSwPortVlan = cloudCall(
  (groupId: GroupId, sn: string): CloudRequest<{ data: SwitchPortVlan[] }> => ({
    method: 'GET',
    route: route`/service/api/smartscene/network/swvlanport?group_id=${groupId}&sn=${sn}&access_token=`,
    data: {},
    ...slow,
  }),
);

/** A room with many clients, and the access points that stand at its places. */
export type HighDensityPlan = {
  placeMode: string | number;
  badStaAvgRate: number;
  devConfs: { locationId: number; sn: string; groupId: number; devName: string }[];
};

export const getSmartSceneHdwOverview = cloudCall(
  (groupId: GroupId): CloudRequest<{ data: HighDensityPlan }> => ({
    method: 'GET',
    route: route`/service/api/highdensitywifi/conf?group_id=${groupId}&access_token=`,
    data: {},
    ...slow,
    mayLack: ['data'],
  }),
);

export type HighDensityRadio = { radioId: number; channel: number; pwr: number; bandwith: number; ssid: string };

export const getSmartSceneHdwDevInfo = cloudCall(
  (sn: string, groupId: GroupId, subGroupId: GroupId): CloudRequest<{ data: HighDensityRadio[] }> => ({
    method: 'GET',
    route: route`/service/api/highdensitywifi/conf/radio/ssid?sn=${sn}&group_id=${groupId}&sub_group_id=${subGroupId}&access_token=`,
    data: {},
    ...slow,
  }),
);

/** A programme that the network offers, or a group of them. */
export type SmartSceneBusiness = {
  businessId: string;
  businessName: string;
  hasConfigured?: boolean;
  isSupport?: boolean;
  params?: Record<string, unknown> | null;
  subList?: SmartSceneBusiness[];
};

type SmartScene = {
  /** The cloud's scene type; absent for a network that never got a scene. */
  sceneType: string;
  sceneTypeName: string;
  alias: string;
  supportSmartScene: boolean;
  businessList: SmartSceneBusiness[] | null;
};

/** The scene that the cloud holds for the network. */
export const getSmartScene = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<SmartScene> => ({
    method: 'GET',
    route: Urls.nimboPath.smartSceneUrl(nimboGroupId, getAppVersion()),
    timeout: 30000,
    wait: 35000,
    failure: { code: -1, msg: 'OK.', sceneType: 'SMB', supportSmartScene: false, businessList: null },
  }),
  (reply) => ({ ...reply, businessList: reply.businessList?.filter(({ businessId }) => businessId) ?? null }),
);

const failure = () => ({ code: -1, msg: tryLater() });

/** `scene`: the cloud's scene type. */
export const updsceneFromNimbo = cloudCall(({ nimboGroupId }: CloudNetwork, scene: string) => ({
  method: 'POST',
  route: Urls.nimboPath.updsceneUrl(nimboGroupId, scene),
  data: {},
  quiet: true,
  failure: { ...failure(), data: null },
}));

/** A scene that networks can be given, with the programmes that it offers. */
export type SceneWithBusiness = {
  sceneType: string;
  sceneTypeName: string;
  buinessList: { businessId: string; businessName: string }[];
};

export const getSmartSceneInt = cloudCall(
  ({ nimboGroupId }: CloudNetwork): CloudRequest<{ list: SceneWithBusiness[]; data: null }> => ({
    method: 'GET',
    route: Urls.nimboPath.scenewithbusinessUrl(nimboGroupId, getAppVersion()),
    timeout: 30000,
    wait: 35000,
    failure: { ...failure(), data: null },
  }),
  ({ list }) => ({ data: list ?? null }),
);

/** The description of a scene programme, shown before it is set up. */
export type ProgramIntroduction = {
  businessId: string;
  businessName: string;
  businessDesc: string;
  /** How many networks have it. */
  totalNum: number;
  hotList: string[];
  configSteps: string[];
};

export const getSmartSceneIntroduction = cloudCall(
  ({ nimboGroupId }: CloudNetwork, list: string[]): CloudRequest<{ list: ProgramIntroduction[]; data: null }> => ({
    method: 'POST',
    route: Urls.nimboPath.smartSceneIntroductionUrl(nimboGroupId),
    data: { list },
    quiet: true,
    failure: { ...failure(), data: null },
  }),
  ({ code, list }) => ({ code, data: list ?? null }),
);
