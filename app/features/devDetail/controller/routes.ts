import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { AcSta } from '#/services/cloud/clients';

declare module '#/core/navigation' {
  interface Routes {
    AcStaDetailInfoEn: { detailInfo: AcSta };
    AcPortListEn: {
      network: NetworkRecord;
      sn: string;
      device: DeviceRecord;
      deviceName: string;
      timezone?: string | null;
    };
  }
}

export const controllerRoutes = {
  default: { default: {} },
  intl: {
    default: {
      DevDetailInfoACEn: { screen: lazyScreen(() => import('./DevDetailInfoACEn')) },
      FitAPDetailInfoEn: { screen: lazyScreen(() => import('./FitAPDetailInfoEn')) },
      AcStaDetailInfoEn: { screen: lazyScreen(() => import('./AcStaDetailInfoEn')) },
      AcPortListEn: { screen: lazyScreen(() => import('./AcPortListEn')) },
    },
  },
} satisfies ModuleScreenMap;
