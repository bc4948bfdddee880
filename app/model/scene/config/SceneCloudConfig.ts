import type { VlanPool } from '#/services/cloud/smartScene';
import type { IpFlowPolicy } from '#/services/cloud/smartSceneFlow';
import type { SwitchPortConf } from '#/services/cloud/smartScenePorts';
import type { SsidSchedule } from './SceneWorkConfig';

// A network's scene as the cloud reads it from the devices, and sends it to them. Rates are in Kbps.

export type SceneSsidReq = {
  ssidName: string;
  password?: string;
  vlanId?: number;
  wlanId: number;
  /** Without a password. */
  isOpen?: boolean;
  isGuest?: boolean;
  tmngt?: SsidSchedule;
};

/** A VLAN with its interface and its address pool. The switch serves the pool when `swDhcpPoolSn` is set. */
export type SceneVlanDhcpConf = VlanPool & {
  /** The MAC of the gateway's interface. */
  vuxLanMac?: string;
  /** It came with the scene. */
  isSysDef?: boolean;
  swPortList?: { sn: string; list?: number[] }[];
  /** The first row has a mark for each LAN port of the gateway: "-1" if the port is in the VLAN. */
  vuVlanPortList?: { port: string[] }[];
};

export type SceneFlowPolicy = IpFlowPolicy;
export type ScenePortConfReq = SwitchPortConf;

/** The part of one device. */
export type SceneDeviceConfig = {
  sn: string;
  /** Where there is no gateway: the network's main device. */
  isMaster?: boolean;
  /** The Wi-Fis as the cloud returns them, and as it takes them for networks without a gateway. */
  nimboApSsidReqs?: SceneSsidReq[];
  /** The Wi-Fis as the cloud takes them for networks with a gateway. */
  ssidReqs?: SceneSsidReq[];
  vlanDhcpConfReqs?: SceneVlanDhcpConf[];
  /** The VLANs that are blocked from the Internet, and those that are blocked from other VLANs. */
  vlanAclConf?: { rejectWanVlanIds?: number[]; rejectLanVlanIds?: number[] };
  gwFlowIpPolicyReq?: SceneFlowPolicy[];
  gwAuthFlowPolicyReq?: { enable: boolean; upwidth?: number; downwidth?: number }[];
  /** Empty: the gateway's ports all carry the same. */
  vuVlanPorts?: object[];
  kivSingleLanVlan?: { applySn: string; vlanId: number; portId: string; transmode: string }[];
  swPortConfReqs?: ScenePortConfReq[];
  swEnableLgpReq?: boolean;
  swEnalbeDhcpSnoopingReq?: boolean;
  swIgmpAndStromCtrlReq?: { sn: string; igmpEnable: boolean; stromCtrlEnable: boolean };
};

export type SceneCloudConfig = {
  code?: number;
  msg?: string;
  /** The cloud's scene type; empty when the network never got a scene. */
  sceneType?: string;
  /** A row for the gateway, and one for each switch. */
  list?: SceneDeviceConfig[];
  networkVlanDhcpList?: SceneVlanDhcpConf[];
  opsIdCount?: number;
};
