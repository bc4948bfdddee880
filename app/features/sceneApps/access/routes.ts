import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { ListedTunnel } from '#/services/cloud/customTunnels';

declare module '#/core/navigation' {
  interface Routes {
    CustomTunnelManager: NetworkParams & {
      /** The device to edit. Without it, a new one is added. */
      tunnel?: ListedTunnel;
      /** The devices that exist already. */
      tunnelList?: ListedTunnel[];
      /** Refreshes the previous screen. */
      loadData?: () => void;
    };
  }
}

export const customTunnelRoutes = {
  default: {
    default: {
      CustomTunnelManager: { screen: lazyScreen(() => import('./tunnels/CustomTunnelManager')) },
    },
  },
} satisfies ModuleScreenMap;
