import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

export const searchRoutes: ModuleScreenMap = {
  default: {
    default: {
      Search: { screen: lazyScreen(() => import('./Search')) },
      MoreSearch: { screen: lazyScreen(() => import('./MoreSearch')) },
    },
  },
};
