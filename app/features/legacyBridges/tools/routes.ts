import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

declare module '#/core/navigation' {
  interface Routes {
    /** `isCheckLink`: only the current group. */
    DeviceLinkCheck: { isCheckLink?: boolean } | undefined;
    PingTool: { mac: string } | undefined;
    NetBrideConfigModify: { mac: string } | undefined;
  }
}

export const olderBridgeToolRoutes = {
  default: {
    default: {
      DeviceLinkCheck: { screen: lazyScreen(() => import('./DeviceLinkCheck')) },
      PingTool: { screen: lazyScreen(() => import('./PingTool')) },
      NetBrideConfigModify: { screen: lazyScreen(() => import('./NetBrideConfigModify')) },
    },
  },
} satisfies ModuleScreenMap;
