import { lazy } from 'react';
import type { ModuleScreenMap } from '#/core/routes';

export const conflictRoutes: ModuleScreenMap = {
  default: {
    default: {
      ConflictList: { screen: lazy(() => import('./ConflictList')) },
      ConflictHandle: { screen: lazy(() => import('./ConflictHandle')) },
    },
  },
};
