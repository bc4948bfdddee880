import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

declare module '#/core/navigation' {
  interface Routes {
    HomeNetChannelInterfere: {
      /** What the phone heard: a list as JSON text. */
      scanResult: string;
      network?: NetworkRecord;
      /** Its `accessType` says which band is shown first. */
      connectApInfo?: { accessType?: string };
    };
  }
}

export const homeServiceRoutes = {
  default: {
    default: { HomeNetChannelInterfere: { screen: lazyScreen(() => import('./HomeNetChannelInterfere')) } },
  },
} satisfies ModuleScreenMap;
