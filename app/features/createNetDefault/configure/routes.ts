import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { Created, Discovered, NetworkOfWifi } from '#/features/createNet';

/** The main device's address if the phone is elsewhere. */
type FromAfar = { mainDeviceUrl: string };

declare module '#/core/navigation' {
  interface Routes {
    CreateNet: Discovered;
    CreateNetSuccess: Created;
    CreateNetSetWifi: NetworkOfWifi;

    CreateNetSuccessTunnel: Created & FromAfar;
    CreateNetSetWifiTunnel: NetworkOfWifi & FromAfar;
  }
}

const create = { screen: lazyScreen(() => import('./CreateNet')) };
const success = { screen: lazyScreen(() => import('./CreateNetSuccess')) };
const setWifi = { screen: lazyScreen(() => import('./CreateNetSetWifi')) };

/** Creates networks for installers in China, on site and from afar. */
export const configureRoutes = {
  default: {
    default: {
      CreateNet: create,
      CreateNetSuccess: success,
      CreateNetSetWifi: setWifi,
      CreateNetTunnel: create,
      CreateNetSuccessTunnel: success,
      CreateNetSetWifiTunnel: setWifi,
    },
  },
} satisfies ModuleScreenMap;
