import { Colors } from '#/core/constants/Colors';
import { paintStatusBar } from '#/core/helpers/statusBar';
import { back, type NavRoute } from '#/core/navigation';
import { store } from '#/core/store/store';

/** The routes of the root stack, lowest first. */
export const rootRoutes = (): NavRoute[] => store.getState().nav?.routes ?? [];

export const getTargetRouteByName = (name: string): NavRoute | null =>
  rootRoutes().find(({ routeName }) => routeName === name) ?? null;

export const getgobackKey = (name: string): string => getTargetRouteByName(name)?.key ?? '';

/**
 * Returns the key of the route above the named one: going back from there shows the named one. Empty if there is none.
 */
export const getgobackTargetPageKey = (name: string): string => {
  const routes = rootRoutes();
  const index = routes.findIndex(({ routeName }, i) => routeName === name && i < routes.length - 1);
  return (index >= 0 && routes[index + 1]?.key) || '';
};

/** Gives the status bar the colours of the named screen, or of the one below the top. `goBackToPage` goes there. */
export const gobackAndSetStatusBar = (name?: string): void => {
  paintStatusBar('dark-content', Colors.bg3);
  const routes = rootRoutes();
  const target = name ? routes.findLast(({ routeName }) => routeName === name) : routes.length > 2 && routes.at(-2);
  const color = target && (target.params as { statusBarColor?: string } | undefined)?.statusBarColor;
  if (color) paintStatusBar('light-content', color);
};

/** Goes back to the named screen, or one step if that isn't open below. */
export const goBackToPage = (_navigation: unknown, name?: string): void => {
  gobackAndSetStatusBar();
  back(name ? { key: getgobackTargetPageKey(name) } : undefined);
};
