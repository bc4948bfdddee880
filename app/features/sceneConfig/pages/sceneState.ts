import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { SceneView } from '#/model/scene/config/SceneChange';
import type { SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import type { SceneDefaultConfig, SceneWorkConfig } from '#/model/scene/config/SceneWorkConfig';
import type { WanVlan } from '#/model/scene/readWanVlans';
import type { PortMarks } from '../editors/ports/portChoice';

/** A network's scene on its page. Devices get changes only when the user applies them. */
export type SceneState = PortMarks &
  Pick<SceneWorkConfig, 'wirelessList' | 'lineNetList' | 'applicationList'> &
  Omit<SceneDefaultConfig, 'defaultWireItems' | 'defaultLineNetItems' | 'defaultApplications'> & {
    /** Absent if the network has no gateway. */
    gateWayInfo?: DeviceRecord;
    /** 1 for each LAN port with a managed device. */
    vuLinkTlDevPorts: number[];
    /** Undefined if the cloud doesn't tell. */
    wanVlanList?: WanVlan[];
    allDeviceList: DeviceRecord[];
    /** Managed switches of the new generation. */
    isNewSwitchSnList: string[];
    /** The devices' VLANs, as the cloud has read them. */
    networkVlanDhcpList: SceneVlanDhcpConf[];
    /** The scene when the page opened. Only later changes are sent. */
    before: SceneView;
  };
