import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

declare module '#/core/navigation' {
  interface Routes {
    /**
     * `localOnly`: the phone is on the network's Wi-Fi and asks its main device; "FromNimbo" asks the cloud all the same.
     * `info`: the device from whose page it was opened.
     */
    NetOffDevInfo: {
      network: NetworkRecord;
      localOnly?: boolean;
      flag?: 'FromNimbo';
      topoInfo?: unknown;
      info?: DeviceRecord;
    };
  }
}

export const diagnosticsRoutes = {
  default: { default: { NetOffDevInfo: { screen: lazyScreen(() => import('./offline/NetOffDevInfo')) } } },
} satisfies ModuleScreenMap;
