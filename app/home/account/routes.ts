import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap, RouteSet } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

declare module '#/core/navigation' {
  interface Routes {
    HomeLogin:
      | {
          /** 0: the user has chosen WeChat already. */
          loginBtn?: number;
          /** The WeChat user of the last authorisation is to be bound to the account. */
          completeAccount?: string;
          /** Where the login leads. */
          navMethod?: string;
        }
      | undefined;
    HomeRegister: undefined;
    /** `shareCallback`: somebody can no longer open the home. */
    ShareCenter: { network: NetworkRecord; shareCallback?: () => void };
    ShareHomeApp: undefined;
    /** Without a network it is the home that the first tab shows. */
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
  // What all editions share opens `Login`, and by phone number home owners sign in on a page of their own.
  homeDefault: { default: { ...screens, Login: { screen: homeLogin } } },
} satisfies ModuleScreenMap;
