import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkParams } from '#/model/store/NetworkTarget';

/** `loadData`: called after a change. */
type LineParams = NetworkParams & { loadData?: () => void };

declare module '#/core/navigation' {
  interface Routes {
    /** `isEdit`: it is in use already. */
    BindWidthMonitor: LineParams & { isEdit?: boolean };
    PolicyRouterSet: LineParams;
  }
}

export const bandWidthMonitorRoutes = {
  default: { default: { BindWidthMonitor: { screen: lazyScreen(() => import('./alarm/BindWidthMonitor')) } } },
} satisfies ModuleScreenMap;

export const policyRouteRoutes = {
  default: { default: { PolicyRouterSet: { screen: lazyScreen(() => import('./policy/PolicyRouterSet')) } } },
} satisfies ModuleScreenMap;
