import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { readBegun } from '#/model/create/begun';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { MgrWireless } from '#/services/device/bridges/bridgeDocuments';
import type { WdsPairEntry } from '#/services/device/bridges/bridgeRecords';
import type { BridgePlace } from './access/BridgeAccess';
import type { BridgeUpgrades } from './network/findUpgrades';

/** Bridges that were found, and the project that they are to become: no list knows it yet. */
export type NewBridges = BridgePlace & {
  wdsList: WdsPairEntry[];
  totalNum: number;
  /** The Wi-Fi that they share already. */
  mgrwifiConfig?: MgrWireless;
  /** The project was begun with them before, and broke off. */
  begun?: Awaited<ReturnType<typeof readBegun>>[number];
};

declare module '#/core/navigation' {
  interface Routes {
    /** `isMixNet`: the project has more than bridges. */
    BridgeNetworkDetail: { network: NetworkRecord; fromNimbo: boolean; isMixNet?: boolean };
    /** `apSn`: the bridge that heads the pair, or its only one. */
    BridgeGroupDetail: BridgePlace & { groupIndex: string; apSn?: string; groupName: string };
    /** The bridge whose code was read, whose Wi-Fi the phone is on, or that was found. */
    BridgeCreate:
      | { m: string; d: string; s: string }
      | { isSnCreate: true; s: string }
      | { wifiName: string; isConnectCreate: true }
      | { deviceInfo: object };
    BridgeCreateCountryCode: NewBridges;
    BridgeCreateNetwork: NewBridges;
    BridgeScanCode: undefined;
    BridgeUpgrade: BridgePlace & { upgradeList: BridgeUpgrades };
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
