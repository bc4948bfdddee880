import { lazyScreen } from '#/core/lazyScreen';
import { type ModuleScreenMap, widePage } from '#/core/routes';
import type { NetworkTarget } from '#/model/store/NetworkTarget';

/** What the page of a network is opened with. */
type NetworkPageParams = NetworkTarget & {
  localOnly: boolean;
  /** If false, "Back" leads one step back, not to the home page. */
  isGotoHome?: boolean;
  /** It has just been shared: the page doesn't ask for its scene. */
  isShareProject?: boolean;
  /** The key of the tool for which the user has switched over to this way of managing. It opens once the page is read. */
  tool?: string;
  /** Set by the page: reads it again. */
  onRefreshFunc?: () => void;
  /** Set by the page: called when a scene programme is switched on or off. */
  loadData?: (update?: { name?: string; status?: boolean | string }) => void;
};

declare module '#/core/navigation' {
  interface Routes {
    NetInfoDetailTabs: NetworkPageParams;
    /** The same page under another name. */
    InternetTabSmart: NetworkPageParams;
    /** `iosRefresh`: the phone has just joined the Wi-Fi, which an iPhone may not report yet. */
    NetInfoDetailTabsLocal: NetworkPageParams & { iosRefresh?: boolean; firstCreateNet?: boolean };
    NetInfoDetailTabsNimboOld: NetworkPageParams;
    NetInfoDetailTabsLocalOld: NetworkPageParams & { iosRefresh?: boolean };
  }
}

/** A page that uses the whole width of a tablet. */
const wide = <S>(screen: S) => ({ screen, navigationOptions: widePage });

export const netDetailRoutes = {
  default: {
    default: {
      NetInfoDetailTabs: wide(lazyScreen(() => import('./networkPage/NetInfoDetailTabs'))),
      InternetTabSmart: wide(lazyScreen(() => import('./networkPage/NetInfoDetailTabs'))),
      NetInfoDetailTabsLocal: wide(lazyScreen(() => import('./networkPage/NetInfoDetailTabsLocal'))),
      NetInfoDetailTabsNimboOld: wide(lazyScreen(() => import('./networkPage/NetInfoDetailTabsNimboOld'))),
      NetInfoDetailTabsLocalOld: wide(lazyScreen(() => import('./networkPage/NetInfoDetailTabsLocalOld'))),
    },
  },
} satisfies ModuleScreenMap;
