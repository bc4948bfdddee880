import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { AddDeviceHistoryItem } from '#/model/create/addDeviceHistory';
import type { NetworkData, OldKovNetwork } from '#/model/create/types';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { WanConfig } from '#/model/wan/WanConfig';
import type { IntfConflict } from '#/services/device/kov/interfaces';
import type { NewDevice } from './addDevice/NewDevice';

/** `ssidName`: the Wi-Fi that the phone was on when the user began. */
export type WifiStart = {
  /** The phone was on a Wi-Fi when the user began, so a new device may answer there. */
  isNeedListenPing: boolean;
  ssidName?: string;
  /** The new devices are wireless bridges. */
  isBridge?: boolean;
};

/** What the discovery found. */
export type Discovered = {
  /** Stands for this setup: what the user enters is kept with this object, even if he looks for the devices again. */
  setup: object;
  ssidName: string;
  kestroSid: string;
  networkData: NetworkData;
  mainDevice: DeviceRecord;
  /** Without devices of other users: `conflictCount` counts these. */
  resultCount: number;
  conflictCount: number;
  resultDeviceList: DeviceRecord[];
  /** The new devices are to join a router's present network. */
  isAddToOldKovDevice?: boolean;
  oldKovDeviceNetworkInfo?: OldKovNetwork;
};

/** The result of the creation. */
export type Created = Omit<Discovered, 'kestroSid' | 'setup'> & {
  network: NetworkRecord;
  /** The phone reached the new network. */
  isConnectNetwork: boolean;
  /** The devices refused the phone: they have another password by now. */
  isRefused: boolean;
  /** The new network reaches the Internet. */
  isOnline: boolean;
  /** The cloud's scene type. */
  sceneSelected: string;
  /** Milliseconds. */
  createNetTakeTime: number;
  /** The devices still have their factory Wi-Fi. */
  isNeedSetWifi: boolean;
  /** Lines of the router whose addresses lie in the range of another interface. */
  overlaps: IntfConflict[];
};

export type Discovery = {
  SSID: string;
  isSsidConnected?: boolean;
  isNewNetwork?: boolean;
  showLoadingPortText?: string;
  isAdd?: boolean;
  onRefreshFunc?: (ssid: string) => void;
};

/** The network that gets its first Wi-Fi. */
export type NetworkOfWifi = NetworkParams & {
  /** "Back" leads to the home screen, not to the previous one. */
  isNeedGotoHome?: boolean;
  isGotoNetworkDetail?: boolean;
  /** Opened by a network that still has its factory Wi-Fi. */
  isDefaultSet?: boolean;
  networkData?: Pick<NetworkData, 'isNeedConfigNetwork'>;
};

type Account = Pick<WanConfig, 'user' | 'password'>;

/** How the main device is reached for its self-check. `type`: the failure before, if any. */
export type CheckParams = {
  SSID: string;
  type: 'type254' | 'type253';
  /** Of the Wi-Fi. */
  password: string;
  kestropassword: string;
  isCheckLogin: boolean;
  isCheckNeighbor: boolean;
  kestroSid: string;
  /** Instead of the self-check, tests whether the device reaches `ip`. */
  isCheckPing?: boolean;
  ip?: string;
  /** Opens the settings of the network's Internet lines, which most advice is about. */
  onLines?: () => void;
};

declare module '#/core/navigation' {
  interface Routes {
    /** `network`: the one that the device is to join; without it a new project begins. */
    ScanDeviceQrCode: {
      network?: NetworkRecord;
      isNetInfoDetail?: boolean;
      /** 1: the serial number is typed. */
      activeTab?: number;
      /** A device whose code was read already. */
      qrCodeInfo?: Partial<NewDevice>;
      /** The name that was typed for the new project. */
      projectName?: string;
    };
    ScanCreateNewNet: NewDevice & { activeTab: 0 | 1; projectName?: string };
    KeepAddDevice: AddDeviceHistoryItem & { network: NetworkRecord };
    FindNeighborLoq: { network: NetworkRecord };
    GetAccountAndPsw: {
      /** Has the device listen for the account. Returns undefined if there is none. */
      learn: () => Promise<Account | undefined>;
      /** Called without an account if the user cancels. */
      onAccount: (account?: Account) => void;
    };
    FindNetwork: undefined;
    DeviceCheck: CheckParams;
    CreateNetPreWork: undefined;
    CreateLoqPreWork: undefined;
    Difference: {
      onPressScanToAdd: () => void;
      onPressConnectToAdd: () => void;
      onClosed?: () => void;
      /** Only explains the ways, without a button to start one. */
      noShowDifferent?: boolean;
    };

    PrePareNet3: WifiStart;
    PrePareNetWifi3: WifiStart;
    FindNetTopo3: Discovery;
    CreateNet3: Discovered;
    CreateNetSuccess3: Created;
    CreateNetSetWifi3: NetworkOfWifi;
    CreateNetInfo: undefined;
    SONModelList: undefined;
  }
}

export const createNetRoutes = {
  default: {
    default: {
      CreateNetInfo: { screen: lazyScreen(() => import('./start/CreateNetInfo')) },
      Difference: { screen: lazyScreen(() => import('./start/Difference')) },
      SONModelList: { screen: lazyScreen(() => import('./start/SONModelList')) },
      ScanDeviceQrCode: { screen: lazyScreen(() => import('./addDevice/ScanDeviceQrCode')) },
      ScanCreateNewNet: { screen: lazyScreen(() => import('./addDevice/ScanCreateNewNet')) },
      KeepAddDevice: { screen: lazyScreen(() => import('./addDevice/KeepAddDevice')) },
      FindNeighborLoq: { screen: lazyScreen(() => import('./addDevice/FindNeighborLoq')) },
      GetAccountAndPsw: { screen: lazyScreen(() => import('./addDevice/GetAccountAndPsw')) },
      FindNetwork: { screen: lazyScreen(() => import('./nearby/FindNetwork')) },
      DeviceCheck: { screen: lazyScreen(() => import('./selfCheck/DeviceCheck')) },
      CreateNetPreWork: { screen: lazyScreen(() => import('./nearby/CreateNetPreWork')) },
      CreateLoqPreWork: { screen: lazyScreen(() => import('./nearby/CreateLoqPreWork')) },
      PrePareNet3: { screen: lazyScreen(() => import('./wizard/PrePareNet3')) },
      PrePareNetWifi3: { screen: lazyScreen(() => import('./wizard/PrePareNetWifi3')) },
      FindNetTopo3: { screen: lazyScreen(() => import('./wizard/FindNetTopo3')) },
      CreateNet3: { screen: lazyScreen(() => import('./wizard/CreateNet3')) },
      CreateNetSuccess3: { screen: lazyScreen(() => import('./wizard/CreateNetSuccess3')) },
      CreateNetSetWifi3: { screen: lazyScreen(() => import('./wizard/CreateNetSetWifi3')) },
    },
  },
} satisfies ModuleScreenMap;
