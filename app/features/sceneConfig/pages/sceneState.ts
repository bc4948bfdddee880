import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { isDefaultVlan } from '#/model/scene/config/cloudVlans';
import { activeItemsOf, type SceneView } from '#/model/scene/config/SceneChange';
import type { SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import type { SceneBusinessItem, SceneDefaultConfig, SceneWorkConfig } from '#/model/scene/config/SceneWorkConfig';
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

/** Returns a Wi-Fi or wired network as the devices have it, or undefined if it is new or was off. */
export const oldBusinessOf = ({ before }: SceneState, { keyId }: SceneBusinessItem) =>
  activeItemsOf([...before.wirelessList, ...before.lineNetList]).find((business) => business.keyId === keyId);

export const defaultVlanOf = ({ networkVlanDhcpList }: SceneState) =>
  networkVlanDhcpList.find(({ vlanId }) => isDefaultVlan(vlanId));
