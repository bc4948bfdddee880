/*
 * Adds four Wi-Fi screens to the app's typed routes and maps each name to a component behind a
 * dynamic import, so that its code can load when it is needed.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap, RouteSet } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CloudWifiParams } from './CloudWifiList';

declare module '#/core/navigation' {
  interface Routes {
    /** `reload` is called when the list closes after a change. */
    WifiListEn: { network: NetworkRecord; reload?: () => void };
    EditNetInfoEn: CloudWifiParams;
    WifiListACEn: { network: NetworkRecord };
    EditNetInfoACEn: CloudWifiParams;
  }
}

const screens = {
  WifiListEn: { screen: lazyScreen(() => import('./WifiListEn')) },
  EditNetInfoEn: { screen: lazyScreen(() => import('./EditNetInfoEn')) },
  WifiListACEn: { screen: lazyScreen(() => import('./WifiListACEn')) },
  EditNetInfoACEn: { screen: lazyScreen(() => import('./EditNetInfoACEn')) },
} satisfies RouteSet;

/**
 * Only `intl` with `en` or `zh` has these screens, and both share one set; the other entries are
 * empty.
 */
export const cloudWifiRoutes = {
  default: { default: {} },
  intl: { default: {}, en: screens, zh: screens },
} satisfies ModuleScreenMap;
