import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { IntfConflict } from '#/services/device/kov/interfaces';
import type { NetworkData } from './domain/types';

/** `ssidName`: the Wi-Fi that the phone was on when the user began. */
type WifiStart = { isNeedListenPing: boolean; ssidName?: string };

/** What the discovery found. */
export type Discovered = {
  ssidName: string;
  kestroSid: string;
  networkData: NetworkData;
  mainDevice: DeviceRecord;
  resultCount: number;
  conflictCount: number;
  resultDeviceList: DeviceRecord[];
};

/** What came of the creation. */
export type Created = Omit<Discovered, 'kestroSid'> & {
  network: NetworkRecord;
  /** The phone reached the new network. */
  isConnectNetwork: boolean;
  /** The new network reaches the Internet. */
  isOnline: boolean;
  /** The cloud's scene type, and the user's own name for it. */
  sceneSelected: string;
  sceneAlias: string;
  networkMgrPwd: string;
  /** Milliseconds. */
  createNetTakeTime: number;
  /** The devices still send out the Wi-Fi that they left the factory with. */
  isNeedSetWifi: boolean;
  /** Lines of the router whose addresses lie in the range of another interface. */
  overlaps: IntfConflict[];
};

declare module '#/core/navigation' {
  interface Routes {
    PrePareNet3: WifiStart;
    PrePareNetWifi3: WifiStart;
    FindNetTopo3: {
      SSID: string;
      isSsidConnected?: boolean;
      isNewNetwork?: boolean;
      showLoadingPortText?: string;
      isAdd?: boolean;
      onRefreshFunc?: (ssid: string) => void;
    };
    CreateNet3: Discovered;
    CreateNetSuccess3: Created;
    CreateNetSetWifi3: {
      network: NetworkRecord;
      fromNimbo?: boolean;
      /** Called off, it leads to the home and not one screen back. */
      isNeedGotoHome?: boolean;
      isGotoNetworkDetail?: boolean;
      /** Opened by a network that was never given a Wi-Fi of its own. */
      isDefaultSet?: boolean;
      networkData?: Pick<NetworkData, 'isNeedConfigNetwork'>;
    };
  }
}

export const createNetRoutes = {
  default: {
    default: {
      PrePareNet3: { screen: lazyScreen(() => import('./wizard/PrePareNet3')) },
      PrePareNetWifi3: { screen: lazyScreen(() => import('./wizard/PrePareNetWifi3')) },
      FindNetTopo3: { screen: lazyScreen(() => import('./wizard/FindNetTopo3')) },
      CreateNet3: { screen: lazyScreen(() => import('./wizard/CreateNet3')) },
      CreateNetSetWifi3: { screen: lazyScreen(() => import('./wizard/CreateNetSetWifi3')) },
      CreateNetSuccess3: { screen: lazyScreen(() => import('./wizard/CreateNetSuccess3')) },
    },
  },
} satisfies ModuleScreenMap;
