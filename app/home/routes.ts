import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

const start = { screen: lazyScreen(() => import('./HomeStart')) };

declare module '#/core/navigation' {
  interface Routes {
    HomeAdvertising: undefined;
  }
}

export const homeStackRoutes = {
  default: { default: { HomeAdvertising: start, HomeTabs: start } },
} satisfies ModuleScreenMap;
