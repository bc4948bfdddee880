import {
  CommonActions,
  createNavigationContainerRef,
  type NavigationState,
  type PartialState,
  StackActions,
} from '@react-navigation/native';

export type NavRoute = { routeName: string; key?: string; params?: object; index?: number; routes?: NavRoute[] };
export type NavState = { index: number; routes: NavRoute[] };

export const navigationRef = createNavigationContainerRef<Record<string, object | undefined>>();

export const toNav = (state: NavigationState | PartialState<NavigationState>): NavState => ({
  index: state.index ?? state.routes.length - 1,
  routes: state.routes.map((r) => ({
    routeName: r.name,
    key: r.key,
    params: r.params as object | undefined,
    ...(r.state ? toNav(r.state) : {}),
  })),
});

const rootState = (): NavigationState | undefined =>
  navigationRef.isReady() ? navigationRef.getRootState() : undefined;

/** The open screens as they are now; the store's `nav` slice holds the same. */
export const currentNav = (): NavState | undefined => {
  const state = rootState();
  return state && toNav(state);
};

/** The route on screen: the current child of the current child, and so on. */
export const innermostRoute = (state: NavState | null | undefined): NavRoute | undefined => {
  const route = state?.routes[state.index];
  return route?.routes?.length ? innermostRoute(route as NavState) : route;
};

/** Goes back to a screen that is already open instead of opening it twice. */
export const navigate = (name: string, params?: object) => {
  if (navigationRef.isReady()) {
    navigationRef.dispatch(CommonActions.navigate(name, params, { pop: true, merge: true }));
  }
};

/** Whether the screen with this key is still there, on top or covered. */
export const isOpen = (key: string, routes: NavRoute[] = currentNav()?.routes ?? []): boolean =>
  routes.some((route) => route.key === key || isOpen(key, route.routes ?? []));

/**
 * One step back, or back from the screen with this key and all above it. When that screen has been left already, nothing
 * happens: an answer that comes late closes no other.
 */
export const back = (from?: { key?: string | null }) => {
  const state = rootState();
  if (!state || (from?.key && !isOpen(from.key))) return;
  const at = state.routes.findIndex((r) => r.key === from?.key);
  if (at > 0) navigationRef.dispatch({ ...StackActions.pop(state.routes.length - at), target: state.key });
  else if (navigationRef.canGoBack()) navigationRef.dispatch(CommonActions.goBack());
};

/** Replaces all open screens; the last of the list is shown. */
export const reset = (routes: { routeName: string; params?: object }[]) => {
  const state = rootState();
  if (!state) return;
  navigationRef.dispatch({
    ...CommonActions.reset({
      index: routes.length - 1,
      routes: routes.map(({ routeName, params }) => ({ name: routeName, params })),
    }),
    target: state.key,
  });
};
