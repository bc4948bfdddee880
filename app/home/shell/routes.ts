import { lazyScreen } from '#/core/lazyScreen';
import { type ModuleScreenMap, noHeader } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { homeTabs } from './firstScreens';
import HomeAdvertising from './HomeAdvertising';

/** The tabs of the home owners' editions, beside `Project`. */
export interface HomeTabRoutes {
  Scene: undefined;
  Base: undefined;
  Services: undefined;
}

declare module '#/core/navigation' {
  interface Routes extends HomeTabRoutes {
    HomeAdvertising: undefined;
    NetWorkEdit: { network: NetworkRecord };
    HomeAbout: undefined;
    HomeUserCenterDetail: undefined;
  }
}

export const homeStackRoutes = {
  default: {
    default: {
      HomeAdvertising: { screen: HomeAdvertising, navigationOptions: noHeader },
      HomeTabs: { screen: homeTabs, navigationOptions: noHeader },
      NetWorkEdit: { screen: lazyScreen(() => import('../account/me/NetWorkEdit')) },
      UserCenter: { screen: lazyScreen(() => import('../account/me/UserCenter')), navigationOptions: noHeader },
      HomeAbout: { screen: lazyScreen(() => import('../account/me/HomeAbout')) },
      HomeUserCenterDetail: { screen: lazyScreen(() => import('../account/me/HomeUserCenterDetail')) },
    },
  },
} satisfies ModuleScreenMap;
