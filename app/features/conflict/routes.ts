import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

export const conflictRoutes: ModuleScreenMap = {
  default: {
    default: {
      ConflictList: { screen: lazyScreen(() => import('./ConflictList')) },
      ConflictHandle: { screen: lazyScreen(() => import('./ConflictHandle')) },
    },
  },
};
