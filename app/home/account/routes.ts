import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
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

export const homeAccountRoutes = {
  default: {
    default: {
      HomeLogin: { screen: lazyScreen(() => import('./login/HomeLogin')) },
      HomeRegister: { screen: lazyScreen(() => import('./login/HomeRegister')) },
      ShareCenter: { screen: lazyScreen(() => import('./share/ShareCenter')) },
      ShareHomeApp: { screen: lazyScreen(() => import('./share/ShareHomeApp')) },
      WifiShare: { screen: lazyScreen(() => import('./share/WifiShare')) },
    },
  },
} satisfies ModuleScreenMap;
