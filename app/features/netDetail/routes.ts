import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Opened = {
  network: NetworkRecord;
  localOnly: boolean;
  fromNimbo: boolean;
  /** False: the way back leads one step back, and not to the home. */
  isGotoHome?: boolean;
  /** True: it has just been shared, and is not asked for its scene. */
  isShareProject?: boolean;
  /** Set by the page: reads it anew. */
  onRefreshFunc?: () => void;
  /** Set by the page: a scene programme tells that it is open or closed. */
  loadData?: (update?: { name?: string; status?: boolean | string }) => void;
};

declare module '#/core/navigation' {
  interface Routes {
    NetInfoDetailTabs: Opened;
    /** The same page for those who know it by this name. */
    InternetTabSmart: Opened;
    /** `iosRefresh`: the phone has just joined the Wi-Fi, and an iPhone may not tell yet. */
    NetInfoDetailTabsLocal: Opened & { iosRefresh?: boolean; firstCreateNet?: boolean };
    NetInfoDetailTabsNimboOld: Opened;
    NetInfoDetailTabsLocalOld: Opened & { iosRefresh?: boolean };
  }
}

export const netDetailRoutes = {
  default: {
    default: {
      NetInfoDetailTabs: { screen: lazyScreen(() => import('./networkPage/NetInfoDetailTabs')) },
      InternetTabSmart: { screen: lazyScreen(() => import('./networkPage/NetInfoDetailTabs')) },
      NetInfoDetailTabsLocal: { screen: lazyScreen(() => import('./networkPage/NetInfoDetailTabsLocal')) },
      NetInfoDetailTabsNimboOld: { screen: lazyScreen(() => import('./networkPage/NetInfoDetailTabsNimboOld')) },
      NetInfoDetailTabsLocalOld: { screen: lazyScreen(() => import('./networkPage/NetInfoDetailTabsLocalOld')) },
    },
  },
} satisfies ModuleScreenMap;
