import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VlanPool } from '#/services/cloud/smartScene';

/** What the editors of a scene's businesses are opened with. */
export type BusinessParams = {
  network: NetworkRecord;
  fromNimbo?: boolean;
  isEdit: boolean;
  /** The business to edit, or a new one. */
  initState: SceneBusinessItem;
  /** All that are enabled and on, this one among them. */
  allItemList: SceneBusinessItem[];
  networkVlanDhcpList: VlanPool[];
  /** The VLANs of Internet lines; left out, the editor asks for them. */
  wanVlanList?: { vlanId: number | string }[];
  /** More than one device can give out addresses. */
  canSetDhcpPostion?: boolean;
  /** When the editor was opened, in milliseconds. */
  startTime?: number;
  /** Reads the businesses anew once the devices have the change. */
  getFinalState?: () => void;
  /** Reads the page anew that began the change. */
  loadData?: (update?: { name?: string; status?: boolean | string }) => void;
};

declare module '#/core/navigation' {
  interface Routes {
    /** `canSetVlan1`: it may be in the network's own VLAN. Visitors never are. */
    SmartSceneWirelessConfig: BusinessParams & { canSetVlan1?: boolean };
  }
}

export const smartSceneAreaRoutes = {
  default: {
    default: {
      SmartSceneWirelessConfig: { screen: lazyScreen(() => import('./SmartSceneWirelessConfig')) },
    },
  },
} satisfies ModuleScreenMap;
