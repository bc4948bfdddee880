import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import Advertising from './Advertising';
import { homeTabs, introduction } from './firstScreens';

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
    BridgeNetworkDetail: { network: NetworkRecord; fromNimbo: boolean };
    NetBrideProjectDetail: undefined;
    PrePareNet: WifiStart;
    SpeedTestIndex: undefined;
    AddProject: undefined;
    /** The bridge whose code was read, whose Wi-Fi the phone is on, or that was found. */
    BridgeCreate:
      | { m: string; d: string; s: string }
      | { wifiName: string; isConnectCreate: true }
      | { deviceInfo: object };
    /** `type`: what is looked at. */
    DeviceCheck: {
      SSID: string;
      type: 'type254' | 'type253';
      password: string;
      kestropassword: string;
      isCheckLogin: boolean;
      isCheckNeighbor: boolean;
      kestroSid: string;
    };
    ScanDeviceQrCode: { activeTab?: number; qrCodeInfo?: object; network?: NetworkRecord };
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
      BridgeNetworkDetail: later,
      NetBrideProjectDetail: later,
      PrePareNet: later,
      SpeedTestIndex: later,
      AddProject: later,
      BridgeCreate: later,
      DeviceCheck: later,
      ScanDeviceQrCode: later,
      Difference: later,
    },
  },
} satisfies ModuleScreenMap;
