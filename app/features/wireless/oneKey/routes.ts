import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { Schedule } from './zarStatus';

/** Through the cloud unless `fromNimbo` is false. */
type Owner = { network: NetworkRecord; fromNimbo?: boolean };

declare module '#/core/navigation' {
  interface Routes {
    ZarMainPage: Owner;
    /** `WEEK_NAME`: the days' names, Monday first. `onChange` gets what was saved. */
    ZarTimeOptimizePage: Owner & {
      WEEK_NAME: string[];
      initParams: Schedule;
      onChange?: (schedule: Schedule) => void;
    };
    /** How many access points a run has optimised, and by how many percent. */
    ZarSuccessPage: Owner & { opResult: { opApNum?: number; opPercent?: string } };
    ZarLastDetailPage: Owner;
  }
}

export const zarRoutes = {
  default: {
    default: {
      ZarMainPage: { screen: lazyScreen(() => import('./ZarMainPage')) },
      ZarTimeOptimizePage: { screen: lazyScreen(() => import('./ZarTimeOptimizePage')) },
      ZarSuccessPage: { screen: lazyScreen(() => import('./ZarSuccessPage')) },
      ZarLastDetailPage: { screen: lazyScreen(() => import('./ZarLastDetailPage')) },
    },
  },
} satisfies ModuleScreenMap;
