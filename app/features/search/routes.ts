import { lazy } from 'react';
import type { ModuleScreenMap } from '#/core/routes';

export const searchRoutes: ModuleScreenMap = {
  default: {
    default: {
      Search: { screen: lazy(() => import('./Search')) },
      MoreSearch: { screen: lazy(() => import('./MoreSearch')) },
    },
  },
};
