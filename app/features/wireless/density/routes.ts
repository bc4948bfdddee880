import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { TestRecord } from './siteTest/siteTestRun';

declare module '#/core/navigation' {
  interface Routes {
    /** `locationId`: the place that is shown first. `refresh` is called when the page closes. */
    HighDensityLumo: { network: NetworkRecord; locationId?: number; refresh?: () => void };
    HighDensityInstructions: NetworkParams;
    /** `sn`: the access point that runs the test. */
    HighDensityTesting: NetworkParams & { sn: string };
    /** `callBack` repeats the test. */
    HighDensityResult: NetworkParams & { problemResult: TestRecord; callBack: () => void };
  }
}

export const highDensityRoutes = {
  default: {
    default: {
      HighDensityLumo: { screen: lazyScreen(() => import('./room/HighDensityLumo')) },
      HighDensityInstructions: { screen: lazyScreen(() => import('./siteTest/HighDensityInstructions')) },
      HighDensityTesting: { screen: lazyScreen(() => import('./siteTest/HighDensityTesting')) },
      HighDensityResult: { screen: lazyScreen(() => import('./siteTest/HighDensityResult')) },
    },
  },
} satisfies ModuleScreenMap;
