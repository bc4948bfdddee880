import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { Discovered, Discovery, WifiStart } from '#/features/createNet';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

/** The address of the main device's web interface if the phone is elsewhere. */
type FromAfar = { mainDeviceIp: string };

declare module '#/core/navigation' {
  interface Routes {
    /** In the home editions, `curNetWork` may be a home without a router, which gets the new one. */
    PrePareNet: (WifiStart & { isCreateAtcurNet?: boolean; curNetWork?: NetworkRecord }) | undefined;
    /** `isOvraDevice`: a device is known to answer on the Wi-Fi `ssidName`. */
    PrePareNetWifi: (WifiStart & { isOvraDevice?: boolean }) | undefined;
    FindNetTopo: Discovery;

    /** As it was typed; without it the page asks for it. */
    PrePareNetTunnel: Partial<FromAfar> | undefined;
    PrePareNetWifiTunnel: FromAfar;
    FindNetTopoTunnel: Discovery & FromAfar;
    /** Help by video: sends an invitation, or accepts one. */
    RemotePushGuide: undefined;
    /** `entersAtOnce`: the user doesn't wait for the other one. */
    RemotePushAwait: { videoId: string; deviceSn: string; entersAtOnce?: boolean } | undefined;
    CreateNetTunnel: Discovered & { mainDeviceUrl: string };
  }
}

const find = { screen: lazyScreen(() => import('./FindNetTopo')) };

/** Finds new devices for installers in China, on site and from afar. */
export const joinRoutes = {
  default: {
    default: {
      PrePareNet: { screen: lazyScreen(() => import('./PrePareNet')) },
      PrePareNetWifi: { screen: lazyScreen(() => import('./PrePareNetWifi')) },
      FindNetTopo: find,
      PrePareNetTunnel: { screen: lazyScreen(() => import('./PrePareNetTunnel')) },
      PrePareNetWifiTunnel: { screen: lazyScreen(() => import('./PrePareNetWifiTunnel')) },
      FindNetTopoTunnel: find,
      RemotePushGuide: { screen: lazyScreen(() => import('./video/RemotePushGuide')) },
      RemotePushAwait: { screen: lazyScreen(() => import('./video/RemotePushAwait')) },
    },
  },
} satisfies ModuleScreenMap;
