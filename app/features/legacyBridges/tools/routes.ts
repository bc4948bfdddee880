import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

declare module '#/core/navigation' {
  interface Routes {
    /** `isCheckLink`: only the current group. */
    DeviceLinkCheck: { isCheckLink?: boolean } | undefined;
    PingTool: { mac: string } | undefined;
    /** Another name of `PingTool`. */
    ConnectSetp: { mac: string } | undefined;
    NetBrideConfigModify: { mac: string } | undefined;
  }
}

const pingTool = { screen: lazyScreen(() => import('./PingTool')) };

export const olderBridgeToolRoutes = {
  default: {
    default: {
      DeviceLinkCheck: { screen: lazyScreen(() => import('./DeviceLinkCheck')) },
      PingTool: pingTool,
      ConnectSetp: pingTool,
      NetBrideConfigModify: { screen: lazyScreen(() => import('./NetBrideConfigModify')) },
    },
  },
} satisfies ModuleScreenMap;
