import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap, RouteSet } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

declare module '#/core/navigation' {
  interface Routes {
    HomeLogin:
      | {
          /** 0: the user has chosen WeChat already. */
          loginBtn?: number;
          /** The account to which the last authorised WeChat user is to be bound. */
          completeAccount?: string;
          /** The screen that opens after the login. */
          navMethod?: string;
        }
      | undefined;
    HomeRegister: undefined;
    /** `shareCallback`: called when the page closes after a share has been ended on it. */
    ShareCenter: { network: NetworkRecord; shareCallback?: () => void };
    ShareHomeApp: undefined;
    /** Without a network, shows the home of the first tab. */
    WifiShare: { network?: NetworkRecord } | undefined;
  }
}

const homeLogin = lazyScreen(() => import('./login/HomeLogin'));

const screens = {
  HomeLogin: { screen: homeLogin },
  HomeRegister: { screen: lazyScreen(() => import('./login/HomeRegister')) },
  ShareCenter: { screen: lazyScreen(() => import('./share/ShareCenter')) },
  ShareHomeApp: { screen: lazyScreen(() => import('./share/ShareHomeApp')) },
  WifiShare: { screen: lazyScreen(() => import('./share/WifiShare')) },
} satisfies RouteSet;

export const homeAccountRoutes = {
  default: { default: screens },
  // All editions open `Login`. Where users sign in by phone number, home owners have their own page for it.
  homeDefault: { default: { ...screens, Login: { screen: homeLogin } } },
} satisfies ModuleScreenMap;
