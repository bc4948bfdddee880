import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

const start = { screen: lazyScreen(() => import('./HomeStart')) };

export const homeStackRoutes: ModuleScreenMap = {
  default: { default: { HomeAdvertising: start, HomeTabs: start } },
};
