import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { HomeWifiGroup } from '#/model/settings/wirelessConfigApi';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkParams, NetworkTarget } from '#/model/store/NetworkTarget';
import type { FlowControl } from '#/services/device/flowControl';
import type { Ssid } from '#/services/device/wireless';

/** `loadData` is called after a home's Wi-Fi was switched on or off. */
type WifiListener = { loadData?: (update: { name: string; status: boolean }) => void };

declare module '#/core/navigation' {
  interface Routes {
    NetWifiList: NetworkParams;
    /** Edits the entry at `index` of `ssidList`, or without `isEdit` a new one. */
    EditNetInfo: NetworkTarget & { ssidList: Ssid[]; isEdit: boolean; index?: number };
    /** `isGotoNetworkDetail`: leaving it opens the network's page. */
    HomeWifiList: NetworkParams & WifiListener & { isGotoNetworkDetail?: boolean; isDefaultSet?: boolean };
    /** `needsPassword`: the user wants to give an open Wi-Fi a password. */
    HomeWifiConfig: NetworkParams &
      WifiListener & { ssidConfig: HomeWifiGroup; ssidConfigList: HomeWifiGroup[]; needsPassword?: boolean };
    /** Only through the cloud. */
    OfflineThreshold: NetworkParams;
    EditNetSetWifi: { network: NetworkRecord };
    EditKestroPassword: NetworkParams;
    EditNetName: NetworkParams;
    EditNetAccount: NetworkParams;
    MultiWanConfig: NetworkParams;
    EditLan: NetworkParams;
    /** `refresh` is called with what was saved. */
    EditIntFlowCtrl: NetworkParams & {
      isFromScene?: boolean;
      refresh?: (isOpen: boolean, settings: FlowControl) => void;
    };
    /** Of a command-line router, and only on site. */
    KovLanConfig: NetworkParams;
    KovNetConfig: NetworkParams;
  }
}

export const netSettingsRoutes = {
  default: {
    default: {
      NetWifiList: { screen: lazyScreen(() => import('./wifi/NetWifiList')) },
      EditNetInfo: { screen: lazyScreen(() => import('./wifi/EditNetInfo')) },
      HomeWifiList: { screen: lazyScreen(() => import('./wifi/HomeWifiList')) },
      HomeWifiConfig: { screen: lazyScreen(() => import('./wifi/HomeWifiConfig')) },
      OfflineThreshold: { screen: lazyScreen(() => import('./wifi/OfflineThreshold')) },
      EditNetSetWifi: { screen: lazyScreen(() => import('./wifi/EditNetSetWifi')) },
      EditKestroPassword: { screen: lazyScreen(() => import('./wifi/EditKestroPassword')) },
      EditNetName: { screen: lazyScreen(() => import('./wifi/EditNetName')) },
      EditNetAccount: { screen: lazyScreen(() => import('./gateway/EditNetAccount')) },
      MultiWanConfig: { screen: lazyScreen(() => import('./gateway/MultiWanConfig')) },
      EditLan: { screen: lazyScreen(() => import('./gateway/EditLan')) },
      EditIntFlowCtrl: { screen: lazyScreen(() => import('./gateway/EditIntFlowCtrl')) },
      KovLanConfig: { screen: lazyScreen(() => import('./router/KovLanConfig')) },
      KovNetConfig: { screen: lazyScreen(() => import('./router/KovNetConfig')) },
    },
  },
} satisfies ModuleScreenMap;
