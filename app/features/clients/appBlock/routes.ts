import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { StoredPolicy } from '#/model/clients/appPolicies';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

type Owner = { network: NetworkRecord; fromNimbo: boolean };
/** `cb` gets the names of the applications that are chosen. */
type Choice = { blockAppNameList: string[]; cb: (names: string[]) => void };

declare module '#/core/navigation' {
  interface Routes {
    AppBlockList: Owner;
    /** `item`: the rule that is edited. `cb` is called after each attempt to write. */
    AppBlockRule: Owner & { type: 'add' | 'edit'; item?: StoredPolicy; cb?: () => void };
    AppLibrary: Owner & Choice & { type: 'add' | 'edit' };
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
