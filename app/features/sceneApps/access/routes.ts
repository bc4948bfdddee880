import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { ListedTunnel } from '#/services/cloud/customTunnels';

declare module '#/core/navigation' {
  interface Routes {
    CustomTunnelManager: {
      network: NetworkRecord;
      fromNimbo?: boolean;
      /** The device to edit; a new one without it. */
      tunnel?: ListedTunnel;
      /** Those that there are. */
      tunnelList?: ListedTunnel[];
      /** Has the screen before look again. */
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
