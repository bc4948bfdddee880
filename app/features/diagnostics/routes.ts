import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { PhoneTest } from './speed/measurePhone';

type SpeedTestOwner = { network?: NetworkRecord; topoType?: string; enterKey?: 'TOOL' };
type CheckedNetwork = { network: NetworkRecord; networkDiagnosisId: string };

declare module '#/core/navigation' {
  interface Routes {
    NetOffDevInfo: {
      network: NetworkRecord;
      /** The phone is on the network's Wi-Fi, and asks its main device. */
      localOnly?: boolean;
      /** Asks the cloud even with `localOnly`. */
      flag?: 'FromNimbo';
      topoInfo?: unknown;
      /** The device whose page has opened the screen. */
      info?: DeviceRecord;
    };
    /** `localOnly`: as above. `storageKey`: the key under which the phone stores the found devices. */
    NetOffDevList: { network: NetworkRecord; localOnly?: boolean; storageKey?: string };
    /** `enterKey` "TOOL": opened from the tools, where the Wi-Fi can be changed first. */
    SpeedTestIndex: (SpeedTestOwner & { localOnly?: boolean }) | undefined;
    /** `netRss`: the signal during the test, in dBm. */
    SpeedTestResult: SpeedTestOwner & { testResult: PhoneTest; netRss?: number };
    NetTestInfo: { testResult: PhoneTest; apVersion?: string };
    /** `fromNimbo`: a notice has opened the screen. */
    SmartCheckIndex: NetworkParams;
    /** The running check, or with `isHistory` the last one, which was started at `time`. */
    SmartCheck: { network: NetworkRecord; networkDiagnosisId?: string; isHistory?: boolean; time?: string };
    SmartCheckResult: CheckedNetwork;
    SmartCheckSuccess: CheckedNetwork;
  }
}

export const diagnosticsRoutes = {
  default: {
    default: {
      NetOffDevInfo: { screen: lazyScreen(() => import('./offline/NetOffDevInfo')) },
      NetOffDevList: { screen: lazyScreen(() => import('./offline/NetOffDevList')) },
      SpeedTestIndex: { screen: lazyScreen(() => import('./speed/SpeedTestIndex')) },
      SpeedTestResult: { screen: lazyScreen(() => import('./speed/SpeedTestResult')) },
      NetTestInfo: { screen: lazyScreen(() => import('./speed/NetTestInfo')) },
      SmartCheckIndex: { screen: lazyScreen(() => import('./risk/SmartCheckIndex')) },
      SmartCheck: { screen: lazyScreen(() => import('./risk/SmartCheck')) },
      SmartCheckResult: { screen: lazyScreen(() => import('./risk/SmartCheckResult')) },
      SmartCheckSuccess: { screen: lazyScreen(() => import('./risk/SmartCheckSuccess')) },
    },
  },
} satisfies ModuleScreenMap;
