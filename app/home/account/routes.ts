import { lazyScreen } from '#/core/lazyScreen';
import { type ModuleScreenMap, noHeader, type RouteSet } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

declare module '#/core/navigation' {
  interface Routes {
    HomeLogin:
      | {
          /** 0: the user has chosen WeChat already. */
          loginBtn?: number;
          /** The account to bind to the last authorised WeChat user. */
          completeAccount?: string;
          /** The screen that opens after the login. */
          navMethod?: string;
        }
      | undefined;
    HomeRegister: undefined;
    /** `shareCallback`: called on closing if a share has been ended. */
    ShareCenter: { network: NetworkRecord; shareCallback?: () => void };
    ShareHomeApp: undefined;
    /** Without a network, shows the home of the first tab. `ssidName`: the Wi-Fi to begin with. */
    WifiShare: { network?: NetworkRecord; ssidName?: string } | undefined;
  }
}

const homeLogin = lazyScreen(() => import('./login/HomeLogin'));

const screens = {
  HomeLogin: { screen: homeLogin, navigationOptions: noHeader },
  HomeRegister: { screen: lazyScreen(() => import('./login/HomeRegister')) },
  ShareCenter: { screen: lazyScreen(() => import('./share/ShareCenter')) },
  ShareHomeApp: { screen: lazyScreen(() => import('./share/ShareHomeApp')) },
  WifiShare: { screen: lazyScreen(() => import('./share/WifiShare')) },
} satisfies RouteSet;

export const homeAccountRoutes = {
  default: { default: screens },
  // All editions open `Login`, but home owners with phone numbers have their own page.
  homeDefault: { default: { ...screens, Login: { screen: homeLogin, navigationOptions: noHeader } } },
} satisfies ModuleScreenMap;
