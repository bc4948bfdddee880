import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { SceneVlanDhcpConf } from '#/model/scene/config/SceneCloudConfig';
import type { FlowItem, IptvItem, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { PortMarks, SwitchRecord } from './ports/portChoice';

/** A switch, and whether it guards against loops. */
export type LoopSwitch = DeviceRecord & { isOpenLoop?: boolean; errorMsg?: string };

type WanVlans = { wanVlanList?: { vlanId: number | string }[] };

/** Parameters of all editors for a business. */
export type ItemParams = NetworkTarget & {
  /** Missing fields get defaults. */
  initState: Partial<SceneBusinessItem>;
  /** The business as the network has it. Undefined if it is new or was off. */
  before?: SceneBusinessItem;
  isEdit: boolean;
  /** The businesses that are enabled and on. May include this one. */
  allItemList: SceneBusinessItem[];
  /** The devices' VLANs, also those without a business. */
  networkVlanDhcpList?: SceneVlanDhcpConf[];
  /** Asks and deletes, then closes the editor. */
  onPressDelete?: (navigation: { goBack: () => void }) => void;
  onlyRead?: boolean;
};

export type WiredParams = ItemParams &
  Partial<PortMarks> & {
    isFirstEnter?: boolean;
    hasTopoSuccess?: boolean;
    /** Gets the edited business, and all ports. */
    getFinalState: (item: SceneBusinessItem, ports: PortMarks) => void;
  };

type WithoutGateway = {
  needSetIp?: boolean;
  /** The device above the network. */
  upLinkStatus?: { status?: string };
};

declare module '#/core/navigation' {
  interface Routes {
    PageSceneWirelessItem: ItemParams &
      WanVlans & {
        getFinalState: (item: SceneBusinessItem) => void;
        canSetVlan1?: boolean;
        canSetDhcpPostion?: boolean;
      };
    PageSceneLineNetItem: WiredParams &
      WanVlans & {
        canSetDhcpPostion?: boolean;
        /** The gateways to choose from if there is no switch. */
        gwDevList?: DeviceRecord[];
        /** 1 for each LAN port with a managed device. */
        vuLinkTlDevPorts?: number[];
      };
    NoneGwWirelessItem: ItemParams &
      WithoutGateway & { getFinalState: (item: SceneBusinessItem) => void; canSetVlan1?: boolean };
    NoneGwLineNetItem: WiredParams & WithoutGateway;
    PageFlowCtrl: NetworkTarget & {
      initialData: FlowItem;
      checkFlowState: (item: FlowItem) => void;
      masterType?: 'ovra' | 'knet';
      sceneName: string;
      sceneKey: string;
    };
    PageIPTV: NetworkTarget &
      WanVlans & {
        initialData: IptvItem;
        allItemList: SceneBusinessItem[];
        loqDevList?: SwitchRecord[];
        gateWayInfo: DeviceRecord;
        vuPortSelected?: number[];
        vuLinkTlDevPorts?: number[];
        lanPortIdList?: number[];
        checkIPTVStatus: (
          item: IptvItem & { hasVu: boolean; vuPortSelected: number[] },
          ports: { loqDevList: SwitchRecord[] },
        ) => void;
      };
    PageLoopSwitch: {
      fromNimbo: boolean;
      loqDevList: LoopSwitch[];
      /** Called when the page opens, and after each choice. */
      checkLoopState: (isAnyOn: boolean, switches: LoopSwitch[]) => void;
    };
  }
}

export const sceneEditorRoutes = {
  default: {
    default: {
      PageSceneWirelessItem: { screen: lazyScreen(() => import('./business/PageSceneWirelessItem')) },
      PageSceneLineNetItem: { screen: lazyScreen(() => import('./business/PageSceneLineNetItem')) },
      NoneGwWirelessItem: { screen: lazyScreen(() => import('./business/NoneGwWirelessItem')) },
      NoneGwLineNetItem: { screen: lazyScreen(() => import('./business/NoneGwLineNetItem')) },
      PageFlowCtrl: { screen: lazyScreen(() => import('./applications/PageFlowCtrl')) },
      PageIPTV: { screen: lazyScreen(() => import('./applications/PageIPTV')) },
      PageLoopSwitch: { screen: lazyScreen(() => import('./applications/PageLoopSwitch')) },
    },
  },
} satisfies ModuleScreenMap;
