import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { SceneView } from '#/model/scene/config/buildScenePush';
import type { SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import type { SceneDefaultConfig, SceneWorkConfig } from '#/model/scene/config/SceneWorkConfig';
import type { WanVlan } from '#/model/scene/readWanVlans';
import type { PortMarks } from '../editors/ports/portChoice';

/** A network's scene as its page works on it. Nothing of it reaches a device before the user applies it. */
export type SceneState = PortMarks &
  Pick<SceneWorkConfig, 'wirelessList' | 'lineNetList' | 'applicationList'> &
  Omit<SceneDefaultConfig, 'defaultWireItems' | 'defaultLineNetItems' | 'defaultApplications'> & {
    /** Absent where none leads the network. */
    gateWayInfo?: DeviceRecord;
    /** For each LAN port 1 when a device of ours hangs on it. */
    vuLinkTlDevPorts: number[];
    /** Undefined if the cloud doesn't tell. */
    wanVlanList?: WanVlan[];
    /** How many Wi-Fis the network may have. */
    mostSsids: number;
    allDeviceList: DeviceRecord[];
    /** Managed switches of the new generation. */
    isNewSwitchSnList: string[];
    /** As the cloud has read them from the devices. */
    networkVlanDhcpList: SceneVlanDhcpConf[];
    /** As the page began: only what has changed since is sent. */
    before: SceneView;
  };
