/*
 * Declares the params of the two search screens and connects their names with screens loaded
 * through `lazyScreen`.
 */
import { lazyScreen } from '#/core/lazyScreen';
import { type ModuleScreenMap, noHeader } from '#/core/routes';

declare module '#/core/navigation' {
  interface Routes {
    Search: { searchValue?: string } | undefined;
    MoreSearch: { bigClass: string; searchValue: string; searchWords: string[]; title?: string };
  }
}

/**
 * `Search` goes without the header because it draws its own bar, while `MoreSearch` sets a title.
 */
export const searchRoutes = {
  default: {
    default: {
      Search: { screen: lazyScreen(() => import('./Search')), navigationOptions: noHeader },
      MoreSearch: { screen: lazyScreen(() => import('./MoreSearch')) },
    },
  },
} satisfies ModuleScreenMap;
