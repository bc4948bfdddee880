import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

/** Every device of a home has the same page. */
export const homeDevInfoRoutes = {
  default: { default: { WimDetailInfo: { screen: lazyScreen(() => import('./WimDetailInfo')) } } },
} satisfies ModuleScreenMap;
