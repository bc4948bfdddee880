import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Opened = {
  network: NetworkRecord;
  localOnly: boolean;
  fromNimbo: boolean;
  /** False: the way back leads one step back, and not to the home. */
  isGotoHome?: boolean;
  /** Set by the page: reads it anew. */
  onRefreshFunc?: () => void;
};

declare module '#/core/navigation' {
  interface Routes {
    NetInfoDetailTabs: Opened;
    /** `iosRefresh`: the phone has just joined the Wi-Fi, and an iPhone may not tell yet. */
    NetInfoDetailTabsLocal: Opened & { iosRefresh?: boolean; firstCreateNet?: boolean };
  }
}

export const netDetailRoutes = {
  default: {
    default: {
      NetInfoDetailTabs: { screen: lazyScreen(() => import('./page/NetInfoDetailTabs')) },
      NetInfoDetailTabsLocal: { screen: lazyScreen(() => import('./page/NetInfoDetailTabsLocal')) },
    },
  },
} satisfies ModuleScreenMap;
