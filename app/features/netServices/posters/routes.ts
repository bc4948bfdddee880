/*
 * Types the parameters of the poster screens and registers those screens, each loaded lazily
 * through its own import. The types build on one another: the network's target, then the chosen
 * Wi-Fi, then the design, then the pictures, so the parameters of a later step include those it
 * builds on.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { Ssid } from '#/services/device/wireless';
import type { PosterPicture } from './Poster';

/** `loadData`: tells the network's page that the programme is in use. */
type Flow = NetworkTarget & { loadData?: () => void };

type OneWifi = Flow & { selectWifi: Ssid };

/** `isEdit`: the poster existed before, so the cloud may have content for this step. */
type Designed = OneWifi & { selectTmp: string; imageLogo?: PosterPicture; slogan: string; isEdit: boolean };

/**
 * A screen's name here is also its key in `scanWifiRoutes`, so both have to be renamed together.
 */
declare module '#/core/navigation' {
  interface Routes {
    SelectScanWifi: Flow;
    QrCodePage: OneWifi;
    CustomizeQrCode: OneWifi & { selectTmp?: string; isEdit?: boolean };
    WifiConnectSuccess: Designed;
    WifiConnectFail: Designed & { imageSuccess?: PosterPicture };
    /**
     * Either picture may be absent, so this last step has to accept a design without them.
     */
    CustomizeFinish: Designed & { imageSuccess?: PosterPicture; imageFail?: PosterPicture };
  }
}

export const scanWifiRoutes = {
  default: {
    default: {
      SelectScanWifi: { screen: lazyScreen(() => import('./SelectScanWifi')) },
      QrCodePage: { screen: lazyScreen(() => import('./QrCodePage')) },
      CustomizeQrCode: { screen: lazyScreen(() => import('./CustomizeQrCode')) },
      WifiConnectSuccess: { screen: lazyScreen(() => import('./WifiConnectSuccess')) },
      WifiConnectFail: { screen: lazyScreen(() => import('./WifiConnectFail')) },
      CustomizeFinish: { screen: lazyScreen(() => import('./CustomizeFinish')) },
    },
  },
} satisfies ModuleScreenMap;
