import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { readUnfinishedProjects } from '#/model/create/unfinishedProjects';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { MgrWireless } from '#/services/device/bridges/bridgeDocuments';
import type { WdsPairEntry } from '#/services/device/bridges/bridgeRecords';
import type { BridgeTarget } from './access/BridgeAccess';
import type { FoundUpgrades } from './network/findUpgrades';

/** Found bridges, and the project that they will form. It isn't stored yet. */
export type NewBridges = BridgeTarget & {
  wdsList: WdsPairEntry[];
  totalNum: number;
  /** The Wi-Fi that they share already. */
  mgrwifiConfig?: MgrWireless;
  /** Set if the creation of their project was begun earlier and broke off. */
  begun?: Awaited<ReturnType<typeof readUnfinishedProjects>>[number];
};

declare module '#/core/navigation' {
  interface Routes {
    /** `isMixNet`: the project has other devices, too. */
    BridgeNetworkDetail: NetworkTarget & { isMixNet?: boolean };
    /** `apSn`: the bridge at the recorder, or the pair's only one. */
    BridgeGroupDetail: BridgeTarget & { groupIndex: string; apSn?: string; groupName: string };
    /**
     * The bridge is known by its QR code (`m`: MAC address, `d`: model, `s`: serial number), its serial number or its
     * Wi-Fi, or from a search.
     */
    BridgeCreate:
      | { m: string; d: string; s: string }
      | { isSnCreate: true; s: string }
      | { wifiName: string; isConnectCreate: true }
      | { deviceInfo: object };
    BridgeCreateCountryCode: NewBridges;
    BridgeCreateNetwork: NewBridges;
    BridgeScanCode: undefined;
    BridgeUpgrade: BridgeTarget & FoundUpgrades;
    BridgeGuide: undefined;
    BridgeConnectGuide: undefined;
    BridgeRemoteMgrHelp: undefined;
    /** `isCloud`: 1 for the film about bridges with Internet. */
    BridgeGuideVideo: { isCloud?: number | boolean } | undefined;
    BridgeAddSuccess: undefined;
  }
}

export const bridgeRoutes = {
  default: {
    default: {
      BridgeNetworkDetail: { screen: lazyScreen(() => import('./network/BridgeNetworkDetail')) },
      BridgeGroupDetail: { screen: lazyScreen(() => import('./network/BridgeGroupDetail')) },
      BridgeCreate: { screen: lazyScreen(() => import('./network/BridgeCreate')) },
      BridgeCreateCountryCode: { screen: lazyScreen(() => import('./network/BridgeCreateCountryCode')) },
      BridgeCreateNetwork: { screen: lazyScreen(() => import('./network/BridgeCreateNetwork')) },
      BridgeScanCode: { screen: lazyScreen(() => import('./network/BridgeScanCode')) },
      BridgeUpgrade: { screen: lazyScreen(() => import('./network/BridgeUpgrade')) },
      BridgeGuide: { screen: lazyScreen(() => import('./network/BridgeGuide')) },
      BridgeConnectGuide: { screen: lazyScreen(() => import('./network/BridgeConnectGuide')) },
      BridgeRemoteMgrHelp: { screen: lazyScreen(() => import('./network/BridgeRemoteMgrHelp')) },
      BridgeGuideVideo: { screen: lazyScreen(() => import('./network/BridgeGuideVideo')) },
      BridgeAddSuccess: { screen: lazyScreen(() => import('./network/BridgeAddSuccess')) },
    },
  },
} satisfies ModuleScreenMap;
