import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { RecommendUpgradeDevice } from './cloud/cloudUpgradeApi';
import type { OnSiteUpgrade } from './local/openLocalUpgrade';

declare module '#/core/navigation' {
  interface Routes {
    /** `isScheduleJob`: an upgrade waits for its hour. `sn`: the only device that is chosen at first. */
    UpgradeDevice: NetworkTarget & { deviceList?: RecommendUpgradeDevice[]; isScheduleJob: boolean; sn?: string };
    /** Without a job id it follows the newest one. */
    Upgrading: NetworkTarget & { jobUniqueId?: string; isScheduleUpgrade?: boolean };
    NoUpgrade: NetworkTarget;
    UpgradeLog: NetworkTarget;
    UpgradeLocal: OnSiteUpgrade;
    UpgradeLocalIng: OnSiteUpgrade;
    UpgradeLocalReady: OnSiteUpgrade;
    UpgradeLocalNote: { network?: NetworkRecord } | undefined;
    /** Begins at once. `kestroSid`: a session at the device, or what a smart switch takes for its password. */
    DeviceUpgrade: Omit<OnSiteUpgrade, 'network'> & {
      network?: NetworkRecord;
      sn?: string;
      kestroSid?: string;
    };
    KivDevUpgrade: undefined;
    ExperienceversionMgr: undefined;
  }
}

const ready = { screen: lazyScreen(() => import('./local/UpgradeLocalReady')) };

const screens = {
  UpgradeDevice: { screen: lazyScreen(() => import('./cloud/UpgradeDevice')) },
  Upgrading: { screen: lazyScreen(() => import('./cloud/Upgrading')) },
  NoUpgrade: { screen: lazyScreen(() => import('./cloud/NoUpgrade')) },
  UpgradeLog: { screen: lazyScreen(() => import('./cloud/UpgradeLog')) },
  UpgradeLocal: ready,
  UpgradeLocalIng: { screen: lazyScreen(() => import('./local/UpgradeLocalIng')) },
  UpgradeLocalReady: ready,
  UpgradeLocalNote: { screen: lazyScreen(() => import('./local/UpgradeLocalNote')) },
  DeviceUpgrade: { screen: lazyScreen(() => import('./local/DeviceUpgrade')) },
  KivDevUpgrade: { screen: lazyScreen(() => import('./local/KivDevUpgrade')) },
  ExperienceversionMgr: { screen: lazyScreen(() => import('./local/ExperienceversionMgr')) },
};

export const upgradeRoutes = {
  default: { default: screens },
  intl: {
    default: { ...screens, UpgradeDevice: { screen: lazyScreen(() => import('./cloud/UpgradeDeviceIntl')) } },
  },
} satisfies ModuleScreenMap;
