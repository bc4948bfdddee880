import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { HandleParams, ListParams } from './ConflictParams';

declare module '#/core/navigation' {
  interface Routes {
    ConflictList: ListParams;
    ConflictHandle: HandleParams;
  }
}

export const conflictRoutes = {
  default: {
    default: {
      ConflictList: { screen: lazyScreen(() => import('./ConflictList')) },
      ConflictHandle: { screen: lazyScreen(() => import('./ConflictHandle')) },
    },
  },
} satisfies ModuleScreenMap;
