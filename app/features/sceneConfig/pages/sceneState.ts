import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import type { SceneDefaultConfig, SceneWorkConfig } from '#/model/scene/config/SceneWorkConfig';
import type { GatewayVlan } from '#/model/scene/config/scenePush';
import type { PortMarks } from '../editors/ports/portChoice';

/** A network's scene as its page works on it. Nothing of it reaches a device before the user applies it. */
export type SceneState = PortMarks &
  Pick<SceneWorkConfig, 'wirelessList' | 'lineNetList' | 'applicationList'> &
  Omit<SceneDefaultConfig, 'defaultWireItems' | 'defaultLineNetItems' | 'defaultApplications'> & {
    /** Absent where none leads the network. */
    gateWayInfo?: DeviceRecord;
    /** For each LAN port 1 when a device of ours hangs on it. */
    vuLinkTlDevPorts: number[];
    wanVlanList: { vlanId: number; tag: unknown }[];
    allDeviceList: DeviceRecord[];
    /** Managed switches of the new generation. */
    isNewSwitchSnList: string[];
    /** As the cloud has read them from the devices. */
    networkVlanDhcpList: SceneVlanDhcpConf[];
    gatewayVlans: GatewayVlan[];
    vlansBefore: number[];
  };
