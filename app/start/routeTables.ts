import { pageDemoRoutes, uiDemoRoutes } from '#/components/demo/routes';
import { Constant } from '#/core/constants/Constant';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import { accountRoutes } from '#/features/account/routes';
import { conflictRoutes } from '#/features/conflict/routes';
import { netShareRoutes } from '#/features/netShare/routes';
import { helpRoutes, learningRoutes } from '#/features/projectHome/pages/routes';
import { homePagesRoutes, laterRoutes } from '#/features/projectHome/routes';
import { searchRoutes } from '#/features/search/routes';
import { homeStackRoutes } from '#/home/routes';

/** The developers' gallery of the controls. */
const gallery: ModuleScreenMap = {
  default: {
    default: {
      KitDemo: { screen: lazyScreen(() => import('#/components/demo/KitDemo')) },
      comonComponents: { screen: lazyScreen(() => import('#/components/demo/ComonComponents')) },
    },
  },
};

/** Every area's screens; a later table takes the place of an earlier one's. */
export const routeTables = (): ModuleScreenMap[] => [
  laterRoutes,
  uiDemoRoutes,
  pageDemoRoutes,
  gallery,
  accountRoutes,
  netShareRoutes,
  conflictRoutes,
  ...(Constant.isHomeApp() ? [homeStackRoutes] : [homePagesRoutes, helpRoutes, learningRoutes, searchRoutes]),
];
