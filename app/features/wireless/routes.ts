import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NoiseChannelUtil, Radios } from '#/features/devDetail';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { OptimizeResult, RatioApEntry } from './channels/ratio';

/** The access point that the phone was joined to. `accessType`: the phone's band, "2.4G", "5G", "5.2G" or empty. */
type JoinedPoint = { serialNumber?: string; accessType?: string; channel?: string; chutil?: string };

declare module '#/core/navigation' {
  interface Routes {
    /** `deviceTunnel`: the opener's tunnel to the main device, which the screen doesn't need. */
    ChannelOptimize: NetworkTarget & { deviceTunnel?: unknown };
    /** `cb` measures and compares again. */
    ChannelOptimizeError: {
      network: NetworkRecord;
      beforeOptimizeList: RatioApEntry[];
      cb: (before: RatioApEntry[]) => unknown;
    };
    ChannelOptimizeResult: { network: NetworkRecord } & OptimizeResult;
    /** `cb` is called once the access points have their new channels. */
    ManualChannelOptimize: NetworkTarget & { list: RatioApEntry[]; cb: () => unknown };
    /** `unableSetType`: the band of the device's uplink, whose radio can't be changed, such as "5G". */
    RadioChannelSet: NetworkTarget & {
      item: DeviceRecord;
      parentState: Radios & NoiseChannelUtil & { unableSetType?: string };
      parentRefresh?: (channel24: string, txpower24: string, channel5: string, txpower5: string) => void;
    };
    /** `scanResult`: the Wi-Fis that were heard, as JSON. */
    NetChannelInterfere: { network: NetworkRecord; scanResult: string; connectApInfo?: JoinedPoint };
    NetCheckOptimize: {
      network: NetworkRecord;
      upgradeInfo?: { status?: string };
      /** How many access points have a band that is busy for 80 % or more. */
      channelObj?: { show: boolean; count: number };
    };
    ChannelWidthSettings: NetworkTarget;
  }
}

const screens = {
  ChannelOptimize: { screen: lazyScreen(() => import('./channels/ChannelOptimize')) },
  ChannelOptimizeError: { screen: lazyScreen(() => import('./channels/ChannelOptimizeError')) },
  ChannelOptimizeResult: { screen: lazyScreen(() => import('./channels/ChannelOptimizeResult')) },
  ManualChannelOptimize: { screen: lazyScreen(() => import('./channels/ManualChannelOptimize')) },
  RadioChannelSet: { screen: lazyScreen(() => import('./channels/RadioChannelSet')) },
  NetChannelInterfere: { screen: lazyScreen(() => import('./channels/NetChannelInterfere')) },
  NetCheckOptimize: { screen: lazyScreen(() => import('./channels/NetCheckOptimize')) },
};

export const optimizeRoutes = {
  default: { default: screens },
  intl: {
    default: {
      ...screens,
      ChannelWidthSettings: { screen: lazyScreen(() => import('./channels/ChannelWidthSettings')) },
    },
  },
} satisfies ModuleScreenMap;
