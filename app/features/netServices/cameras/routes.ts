import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NvrRecord } from '#/services/cloud/cameras';
import type { CameraSource } from './cameras';

declare module '#/core/navigation' {
  interface Routes {
    FindCamera: { network: NetworkRecord };
    LoginNvr: { network: NetworkRecord };
    /** `cb` goes on with what needed the agreement. */
    NvrUserAgreement: { network: NetworkRecord; cb?: () => void };
    /** `port`: the switch port's alias. `portId` counts from 0. `isOnline`: when it was opened. */
    IpcDetail: {
      network: NetworkRecord;
      ipcName: string;
      ipcMac: string;
      source: CameraSource;
      isOnline: boolean;
      sn: string;
      port: string;
      portId: string | number;
    };
    /** `loadData` runs when a recorder has been added. */
    SmartSceneLoginNVR: { network: NetworkRecord; isEdit?: boolean; editItem?: NvrRecord; loadData?: () => void };
  }
}

export const cameraRoutes = {
  default: {
    default: {
      FindCamera: { screen: lazyScreen(() => import('./FindCamera')) },
      LoginNvr: { screen: lazyScreen(() => import('./LoginNvr')) },
      NvrUserAgreement: { screen: lazyScreen(() => import('./NvrUserAgreement')) },
      IpcDetail: { screen: lazyScreen(() => import('./IpcDetail')) },
      SmartSceneLoginNVR: { screen: lazyScreen(() => import('./SmartSceneLoginNVR')) },
    },
  },
} satisfies ModuleScreenMap;
