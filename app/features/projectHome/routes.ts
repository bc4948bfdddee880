import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import Advertising from './Advertising';
import { homeTabs, introduction } from './firstScreens';

type Opened = { network: NetworkRecord; localOnly: boolean; fromNimbo: boolean };
type WifiStart = { isNeedListenPing: boolean; ssidName?: string };

/** The tabs of the home. */
export interface TabRoutes {
  Project: undefined;
  Discovery: { showRedDot?: boolean } | undefined;
  Create: { refresh?: () => void } | undefined;
  Scheme: undefined;
  UserCenter: undefined;
}

declare module '#/core/navigation' {
  interface Routes extends TabRoutes {
    Advertising: undefined;
    /** `screen`: the tab to begin with. */
    HomeTabs: { screen?: keyof TabRoutes } | undefined;
    Introduction: undefined;
    NetInfoDetailTabs: Opened;
    NetInfoDetailTabsLocal: Opened;
    BridgeNetworkDetail: { network: NetworkRecord; fromNimbo: boolean };
    NetBrideProjectDetail: undefined;
    PrePareNet: WifiStart;
    PrePareNet3: WifiStart;
    SpeedTestIndex: undefined;
    AddProject: undefined;
    /** The bridge whose code was read. */
    BridgeCreate: { m: string; d: string; s: string };
    ScanDeviceQrCode: { activeTab?: number; qrCodeInfo?: object };
    Difference: { onPressScanToAdd: () => void; onPressConnectToAdd: () => void; onClosed?: () => void };
  }
}

const noHeader = { headerShown: false };

export const projectHomeRoutes = {
  default: {
    default: {
      Advertising: { screen: Advertising, navigationOptions: noHeader },
      HomeTabs: { screen: homeTabs, navigationOptions: noHeader },
      Introduction: { screen: introduction, navigationOptions: noHeader },
    },
  },
} satisfies ModuleScreenMap;

const later = { screen: lazyScreen(() => import('./LaterPage')) };

/** What the home opens and nobody has built yet. Join this table first: whoever brings the page takes its place. */
export const laterRoutes = {
  default: {
    default: {
      NetInfoDetailTabs: later,
      NetInfoDetailTabsLocal: later,
      BridgeNetworkDetail: later,
      NetBrideProjectDetail: later,
      PrePareNet: later,
      PrePareNet3: later,
      SpeedTestIndex: later,
      AddProject: later,
      BridgeCreate: later,
      ScanDeviceQrCode: later,
      Difference: later,
    },
  },
} satisfies ModuleScreenMap;
