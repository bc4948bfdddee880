import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap, RouteSet } from '#/core/routes';
import Advertising from './Advertising';
import { homeTabs, introduction } from './firstScreens';
import { appPages, appPagesIntl } from './pages/routes';

const noHeader = { headerShown: false };

const pages: RouteSet = {
  ...appPages,
  Advertising: { screen: Advertising, navigationOptions: noHeader },
  HomeTabs: { screen: homeTabs, navigationOptions: noHeader },
  Introduction: { screen: introduction, navigationOptions: noHeader },
};

export const homePagesRoutes: ModuleScreenMap = {
  default: { default: pages },
  intl: { default: pages, en: appPagesIntl, zh: appPagesIntl },
};

const later = { screen: lazyScreen(() => import('./LaterPage')) };

/** What the home opens and nobody has built yet. Join this table first: whoever brings the page takes its place. */
export const laterRoutes: ModuleScreenMap = {
  default: {
    default: {
      NetInfoDetailTabs: later,
      NetInfoDetailTabsLocal: later,
      BridgeNetworkDetail: later,
      NetBrideProjectDetail: later,
      PrePareNet: later,
      PrePareNet3: later,
      SpeedTestIndex: later,
      AddProject: later,
      BridgeCreate: later,
      ScanDeviceQrCode: later,
      Difference: later,
    },
  },
};
