import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

declare module '#/core/navigation' {
  interface Routes {
    /** The notices of the network that is looked at. */
    ExampleNoticeCenter: undefined;
  }
}

export const messageCenterRoutes = {
  default: { default: { ExampleNoticeCenter: { screen: lazyScreen(() => import('./ExampleNoticeCenter')) } } },
} satisfies ModuleScreenMap;
