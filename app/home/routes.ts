import { lazy } from 'react';
import type { ModuleScreenMap } from '#/core/routes';

const start = { screen: lazy(() => import('./HomeStart')) };

export const homeStackRoutes: ModuleScreenMap = {
  default: { default: { HomeAdvertising: start, HomeTabs: start } },
};
