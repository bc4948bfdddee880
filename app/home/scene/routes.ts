import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

declare module '#/core/navigation' {
  interface Routes {
    GameAccelerate: { network: NetworkRecord };
    SmartView: { network: NetworkRecord; curSene: { key: string; name: string } };
  }
}

export const gameAccelerateRoutes = {
  default: { default: { GameAccelerate: { screen: lazyScreen(() => import('./GameAccelerate')) } } },
} satisfies ModuleScreenMap;

export const smartViewRoutes = {
  default: { default: { SmartView: { screen: lazyScreen(() => import('./SmartView')) } } },
} satisfies ModuleScreenMap;
