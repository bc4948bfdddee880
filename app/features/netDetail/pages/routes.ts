import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkParams, NetworkTarget } from '#/model/store/NetworkTarget';

/** What the diagnosis looks at first: the network's gateway, if it has one. */
export type Diagnosis = {
  network: NetworkRecord;
  /** The kind of its topology, "ap" without a gateway. */
  type?: string;
  /** The gateway's serial number. */
  sn?: string;
  isVuOffline?: boolean;
};

declare module '#/core/navigation' {
  interface Routes {
    NetDiagnosis: Diagnosis & { PanRes?: boolean; showLeftButton?: boolean; isShowTip?: boolean };
    NetHighSetting: undefined;
    /** Only on site. `checkOpen` is called after a save. */
    NetIPTVSet: NetworkParams & { checkOpen?: (isOpen: boolean) => void };
    NetMonitoring: NetworkTarget;
    NetScoreDetail: Diagnosis & { url: string };
    NetTimedReboot: NetworkTarget;
  }
}

export const netPagesRoutes = {
  default: {
    default: {
      NetDiagnosis: { screen: lazyScreen(() => import('./NetDiagnosis')) },
      NetHighSetting: { screen: lazyScreen(() => import('./NetHighSetting')) },
      NetIPTVSet: { screen: lazyScreen(() => import('./NetIPTVSet')) },
      NetMonitoring: { screen: lazyScreen(() => import('./monitor/NetMonitoring')) },
      NetScoreDetail: { screen: lazyScreen(() => import('./NetScoreDetail')) },
      NetTimedReboot: { screen: lazyScreen(() => import('./NetTimedReboot')) },
    },
  },
} satisfies ModuleScreenMap;
