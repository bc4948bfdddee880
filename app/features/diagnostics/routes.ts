import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { PhoneTest } from './speed/measurePhone';

type SpeedTestOwner = { network?: NetworkRecord; topoType?: string; enterKey?: 'TOOL' };
type CheckedNetwork = { network: NetworkRecord; networkDiagnosisId: string };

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
    /** `localOnly`: as above. `storageKey`: under this key the phone stores what was found. */
    NetOffDevList: { network: NetworkRecord; localOnly?: boolean; storageKey?: string };
    /** `enterKey` "TOOL": opened from the tools, where the Wi-Fi can be changed first. */
    SpeedTestIndex: (SpeedTestOwner & { localOnly?: boolean }) | undefined;
    /** `netRss`: the signal during the test, in dBm. */
    SpeedTestResult: SpeedTestOwner & { testResult: PhoneTest; netRss?: number };
    NetTestInfo: { testResult: PhoneTest; apVersion?: string };
    /** `fromNimbo`: opened by a notice. */
    SmartCheckIndex: { network: NetworkRecord; fromNimbo?: boolean };
    /** The check under way, or with `isHistory` the last one, which ended at `time`. */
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
