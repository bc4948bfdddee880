import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

declare module '#/core/navigation' {
  interface Routes {
    HomeStaInfo: {
      item: AclStaInfo;
      network: NetworkRecord;
      fromNimbo?: boolean;
      /** The client's MAC with dots. */
      index?: string;
      logoManufacture?: unknown;
    };
    UserBlackList: { network: NetworkRecord; fromNimbo?: boolean };
    UserBlackConfig: { network: NetworkRecord; fromNimbo?: boolean };
  }
}

export const homeClientRoutes = {
  default: {
    default: {
      HomeStaInfo: { screen: lazyScreen(() => import('./HomeStaInfo')) },
      UserBlackList: { screen: lazyScreen(() => import('./UserBlackList')) },
      UserBlackConfig: { screen: lazyScreen(() => import('./UserBlackConfig')) },
    },
  },
} satisfies ModuleScreenMap;
