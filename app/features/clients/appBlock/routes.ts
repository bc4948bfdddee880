import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { StoredPolicy } from '#/model/clients/appPolicies';
import type { NetworkTarget } from '#/model/store/NetworkTarget';

/** `cb` gets the names of the applications that are chosen. */
type Choice = { blockAppNameList: string[]; cb: (names: string[]) => void };

declare module '#/core/navigation' {
  interface Routes {
    AppBlockList: NetworkTarget;
    /** `item`: the rule that is edited. `cb` is called after each attempt to write. */
    AppBlockRule: NetworkTarget & { type: 'add' | 'edit'; item?: StoredPolicy; cb?: () => void };
    AppLibrary: NetworkTarget & Choice & { type: 'add' | 'edit' };
    AppLibrarySelected: Choice;
  }
}

export const appBlockRoutes = {
  default: {
    default: {
      AppBlockList: { screen: lazyScreen(() => import('./AppBlockList')) },
      AppBlockRule: { screen: lazyScreen(() => import('./AppBlockRule')) },
      AppLibrary: { screen: lazyScreen(() => import('./AppLibrary')) },
      AppLibrarySelected: { screen: lazyScreen(() => import('./AppLibrarySelected')) },
    },
  },
} satisfies ModuleScreenMap;
