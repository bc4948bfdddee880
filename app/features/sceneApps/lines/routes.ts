import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkParams } from '#/model/store/NetworkTarget';

/** `loadData`: called after a change. */
type Owner = NetworkParams & { loadData?: () => void };

declare module '#/core/navigation' {
  interface Routes {
    /** `isEdit`: it is in use already. */
    BindWidthMonitor: Owner & { isEdit?: boolean };
    PolicyRouterSet: Owner;
  }
}

export const bandWidthMonitorRoutes = {
  default: { default: { BindWidthMonitor: { screen: lazyScreen(() => import('./alarm/BindWidthMonitor')) } } },
} satisfies ModuleScreenMap;

export const policyRouteRoutes = {
  default: { default: { PolicyRouterSet: { screen: lazyScreen(() => import('./policy/PolicyRouterSet')) } } },
} satisfies ModuleScreenMap;
