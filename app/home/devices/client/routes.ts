/*
 * Declares what parameters three client screens take, and maps the name of each screen to a
 * loader. The `import()` stands inside a function, so a screen's module isn't loaded before its
 * loader is called.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { AclStaInfo } from '#/model/clients/aclClients';
import type { NetworkParams } from '#/model/store/NetworkTarget';

/**
 * Adds to the `Routes` interface by declaration merging, so its other screens stay as they are.
 */
declare module '#/core/navigation' {
  interface Routes {
    HomeStaInfo: NetworkParams & {
      item: AclStaInfo;
      /** The client's MAC with dots. */
      index?: string;
      logoManufacture?: unknown;
    };
    UserBlackList: NetworkParams;
    UserBlackConfig: NetworkParams;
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
