import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NvrRecord } from '#/services/cloud/cameras';
import type { CameraSource } from './cameras';

declare module '#/core/navigation' {
  interface Routes {
    FindCamera: { network: NetworkRecord };
    LoginNvr: { network: NetworkRecord };
    /** `cb` runs once the user has agreed. */
    NvrUserAgreement: { network: NetworkRecord; cb?: () => void };
    IpcDetail: {
      network: NetworkRecord;
      ipcName: string;
      ipcMac: string;
      source: CameraSource;
      /** When the page was opened. */
      isOnline: boolean;
      sn: string;
      /** The switch port's alias. */
      port: string;
      /** Counts from 0. */
      portId: string | number;
    };
    /** `loadData` runs once a recorder has been added. */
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
