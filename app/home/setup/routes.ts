import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkData } from '#/model/create/types';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { TopoDrawItem } from '#/model/topology/TopoLayer';
import type { WanRequest } from '#/model/wan/WanConfig';
import type { NewWifi } from './configure/newWifi';
import type { PairableRouter } from './mesh/pairing';
import type { HomeRouter } from './prepare/homeRouters';

/** What is passed on through all pages of the setup. */
type Start = {
  /** Stands for this setup: what the user enters is kept with it. */
  setup?: object;
  isNeedListenPing?: boolean;
  /** `curNetWork` has no router yet, and gets this one. */
  isCreateAtcurNet?: boolean;
  curNetWork?: NetworkRecord;
};

/** A router, and its Wi-Fi, which the phone has joined. */
type Found = { ssidName: string; networkData: NetworkData };

type ToConfigure = Found & Pick<Start, 'setup' | 'isCreateAtcurNet' | 'curNetWork'>;

declare module '#/core/navigation' {
  interface Routes {
    /** `isChoosing`: the user wants another Wi-Fi than the phone's, so the choice opens at once. */
    ConnectWifi: Start & { selectProduct: HomeRouter; isChoosing?: boolean };
    /** `SSID`: the router's Wi-Fi. */
    FindDeviceAndCheckNet: Start & { selectProduct: HomeRouter; SSID: string };
    ConfigPppoeNetWork: ToConfigure;
    ConfigHomeNetWork: ToConfigure & {
      /** The router takes its Internet from another Wi-Fi. */
      isRepeaterConfig?: boolean;
      isNeedConfigWan?: boolean;
      wanconfig?: WanRequest;
    };
    ConfigHomeNetWorkSuccess: {
      /** The home's record once the cloud has it, otherwise what was found. */
      networkData: NetworkRecord;
      lnid: string;
      isRepeaterConfig: boolean;
      ssidList: NewWifi[];
      isSyncOK: boolean;
    };
    OneKeyMesh: Found;

    /** `isOffline`: the router has no Internet. */
    BindSuccess: { network: NetworkRecord; topoData: TopoDrawItem[][]; isOffline?: boolean };
    /** `accountInfo`: the account that has the router. */
    BindFail: { accountInfo: string; networkData: NetworkData };
    /** For trying again. */
    CreateNetAccessDevFail: Routes['FindDeviceAndCheckNet'];
    ForgotPassword: undefined;

    PrePareAddMesh: { network: NetworkRecord };
    FindMeshDevice: { network: NetworkRecord };
    MeshDevice: { network: NetworkRecord; device: PairableRouter };
    MeshSuccess: { network: NetworkRecord; device: PairableRouter };
  }
}

export const homeSetupRoutes = {
  default: {
    default: {
      PrePareNet: { screen: lazyScreen(() => import('./prepare/PrePareNet')) },
      ConnectWifi: { screen: lazyScreen(() => import('./prepare/ConnectWifi')) },
      FindDeviceAndCheckNet: { screen: lazyScreen(() => import('./find/FindDeviceAndCheckNet')) },
      BindSuccess: { screen: lazyScreen(() => import('./find/BindSuccess')) },
      BindFail: { screen: lazyScreen(() => import('./find/BindFail')) },
      CreateNetAccessDevFail: { screen: lazyScreen(() => import('./find/CreateNetAccessDevFail')) },
      ForgotPassword: { screen: lazyScreen(() => import('./find/ForgotPassword')) },
      ConfigPppoeNetWork: { screen: lazyScreen(() => import('./configure/ConfigPppoeNetWork')) },
      ConfigHomeNetWork: { screen: lazyScreen(() => import('./configure/ConfigHomeNetWork')) },
      ConfigHomeNetWorkSuccess: { screen: lazyScreen(() => import('./configure/ConfigHomeNetWorkSuccess')) },
      OneKeyMesh: { screen: lazyScreen(() => import('./mesh/OneKeyMesh')) },
    },
  },
} satisfies ModuleScreenMap;

export const homeMeshRoutes = {
  default: {
    default: {
      PrePareAddMesh: { screen: lazyScreen(() => import('./mesh/PrePareAddMesh')) },
      FindMeshDevice: { screen: lazyScreen(() => import('./mesh/FindMeshDevice')) },
      MeshDevice: { screen: lazyScreen(() => import('./mesh/MeshDevice')) },
      MeshSuccess: { screen: lazyScreen(() => import('./mesh/MeshSuccess')) },
    },
  },
} satisfies ModuleScreenMap;
