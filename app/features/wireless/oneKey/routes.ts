import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { Schedule } from './zarStatus';

declare module '#/core/navigation' {
  interface Routes {
    ZarMainPage: NetworkParams;
    /** `WEEK_NAME`: the days' names, Monday first. `onChange` gets what was saved. */
    ZarTimeOptimizePage: NetworkParams & {
      WEEK_NAME: string[];
      initParams: Schedule;
      onChange?: (schedule: Schedule) => void;
    };
    /** How many access points a run has optimised, and by how many percent. */
    ZarSuccessPage: NetworkParams & { opResult: { opApNum?: number; opPercent?: string } };
    ZarLastDetailPage: NetworkParams;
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
