import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { VlanPool } from '#/services/cloud/smartScene';

/** Parameters of the editors for a network's businesses. */
export type BusinessParams = NetworkParams & {
  isEdit: boolean;
  /** The business to edit, or a new one. */
  initState: SceneBusinessItem;
  /** All businesses that are enabled and on, including this one. */
  allItemList: SceneBusinessItem[];
  networkVlanDhcpList: VlanPool[];
  /** The VLANs of Internet lines. If left out, the editor reads them. */
  wanVlanList?: { vlanId: number | string }[];
  /** Whether the user can choose which device gives out the addresses. */
  canSetDhcpPostion?: boolean;
  /** When the editor was opened, in milliseconds. */
  startTime?: number;
  /** Reloads the businesses once the devices have applied the change. */
  getFinalState?: () => void;
  /** Reloads the page that has started the change. */
  loadData?: (update?: { name?: string; status?: boolean | string }) => void;
};

declare module '#/core/navigation' {
  interface Routes {
    /** `canSetVlan1`: whether it may be in the default VLAN. The visitors' Wi-Fi may not. */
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
