import {
  CommonActions,
  createNavigationContainerRef,
  type NavigationState,
  type PartialState,
  StackActions,
  useNavigation,
} from '@react-navigation/native';
import { useEffect, useRef } from 'react';

/**
 * All screens with their parameters. Each area declares its own in its `routes.ts`:
 *
 *     declare module '#/core/navigation' {
 *       interface Routes {
 *         Search: { searchValue?: string } | undefined;
 *       }
 *     }
 */
// biome-ignore lint/suspicious/noEmptyInterface: the areas fill it
export interface Routes {}

export type RouteName = keyof Routes;

/** The props of a screen. A screen that has several names lists them all. */
export type ScreenProps<Name extends RouteName> = { route: { key: string; name: Name; params: Routes[Name] } };

/** The parameters that suit all of the names, for calls that choose between several screens. */
type ParamsOf<Name extends RouteName> = (Name extends RouteName ? (params: Routes[Name]) => void : never) extends (
  params: infer Params,
) => void
  ? Params
  : never;

// An unknown name is inferred as any name. Accept no parameters then, so that the compiler reports the name itself.
type Rest<Name extends RouteName> = RouteName extends Name
  ? [params?: never]
  : undefined extends ParamsOf<Name>
    ? [params?: ParamsOf<Name>]
    : [params: ParamsOf<Name>];

export type OpenRoute = {
  [Name in RouteName]: undefined extends Routes[Name]
    ? { routeName: Name; params?: Routes[Name] }
    : { routeName: Name; params: Routes[Name] };
}[RouteName];

export type NavRoute = { routeName: string; key?: string; params?: object; index?: number; routes?: NavRoute[] };
export type NavState = { index: number; routes: NavRoute[] };

export const navigationRef = createNavigationContainerRef<Record<string, object | undefined>>();

export const toNav = (state: NavigationState | PartialState<NavigationState>): NavState => ({
  index: state.index ?? state.routes.length - 1,
  routes: state.routes.map((route) => ({
    routeName: route.name,
    key: route.key,
    params: route.params as object | undefined,
    ...(route.state ? toNav(route.state) : {}),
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

const open = (name: string, params?: object) => {
  if (navigationRef.isReady()) {
    navigationRef.dispatch(CommonActions.navigate(name, params, { pop: true, merge: true }));
  }
};

/** Opens a screen, or goes back to it if it is already open. */
export const navigate = <Name extends RouteName>(name: Name, ...[params]: Rest<Name>) =>
  open(name, params as object | undefined);

/** Returns whether the navigator, or one inside it, has a screen of this name. */
const hasScreen = (state: NavigationState | PartialState<NavigationState>, name: string): boolean =>
  !!state.routeNames?.includes(name) || state.routes.some((route) => route.state && hasScreen(route.state, name));

/** Returns whether this edition has a screen of this name. Tabs are known once the home screen was open. */
export const hasRoute = (name: string): boolean => {
  const state = rootState();
  return !!state && hasScreen(state, name);
};

type Question = (leave: () => void) => void;

/** The questions that screens with unsaved work ask before they close, by the keys of the screens. */
const questions = new Map<string, Question>();

/** While `askUser` is given, `navigateByName` closes this screen only after the user has agreed. */
export const useUnsaved = (key: string, askUser?: Question) => {
  const latest = useRef(askUser);
  latest.current = askUser;
  const isUnsaved = !!askUser;
  useEffect(() => {
    if (!isUnsaved) return;
    questions.set(key, (leave) => (latest.current ? latest.current(leave) : leave()));
    return () => void questions.delete(key);
  }, [key, isUnsaved]);
};

/** Returns whether an open screen, in front or covered, has unsaved work. */
export const hasUnsavedWork = (): boolean => questions.size > 0;

/** Runs `leave`. The topmost screen with unsaved work that this would close asks the user first. */
const askFirst = (name: string, leave: () => void) => {
  const routes = rootState()?.routes ?? [];
  const index = routes.findLastIndex((route) => route.name === name || (route.state && hasScreen(route.state, name)));
  const closingRoutes = index < 0 ? [] : routes.slice(index + 1);
  const unsavedRoute = closingRoutes.findLast(({ key }) => questions.has(key));
  const question = unsavedRoute && questions.get(unsavedRoute.key);
  if (question) question(leave);
  else leave();
};

/**
 * Opens a screen by a name from outside, such as a search result or a page of the cloud. Returns false if there is
 * none.
 */
export const navigateByName = (name: string, params?: object): boolean => {
  const exists = hasRoute(name);
  if (exists) askFirst(name, () => open(name, params));
  return exists;
};

/** Opens a screen in place of the one in front. */
export const replace = <Name extends RouteName>(name: Name, ...[params]: Rest<Name>) => {
  if (navigationRef.isReady()) navigationRef.dispatch(StackActions.replace(name, params as object | undefined));
};

/** Opens a screen above the one in front, also when the same one is open further below. */
export const push = <Name extends RouteName>(name: Name, ...[params]: Rest<Name>) => {
  if (navigationRef.isReady()) navigationRef.dispatch(StackActions.push(name, params as object | undefined));
};

export const setParams = <Name extends RouteName>(route: { key: string; name: Name }, params: Partial<Routes[Name]>) =>
  navigationRef.dispatch({ ...CommonActions.setParams(params as object), source: route.key });

/** Replaces what the phone's back button does on this screen. */
export const useBackButton = (onBack: () => void) => {
  const navigation = useNavigation();
  const latest = useRef(onBack);
  latest.current = onBack;
  useEffect(() => navigation.setParams({ gobackCallBack: () => latest.current() } as never), [navigation]);
};

/** Returns whether the screen with this key is still open, in front or covered. */
export const isOpen = (key: string, routes: NavRoute[] = currentNav()?.routes ?? []): boolean =>
  routes.some((route) => route.key === key || isOpen(key, route.routes ?? []));

/**
 * Goes back one step, or closes the screen `from` and all above it. If that screen is closed already, nothing happens:
 * a late answer must not close another one.
 */
export const back = (from?: { key?: string | null }) => {
  const state = rootState();
  if (!state || (from?.key && !isOpen(from.key))) return;
  const index = state.routes.findIndex(({ key }) => key === from?.key);
  if (index > 0) navigationRef.dispatch({ ...StackActions.pop(state.routes.length - index), target: state.key });
  else if (navigationRef.canGoBack()) navigationRef.dispatch(CommonActions.goBack());
};

/**
 * Goes back to the screen that the login was opened from. Returns false if that is the home screen or there is none.
 */
export const backFromLogin = (): boolean => {
  const routes = rootState()?.routes ?? [];
  const index = routes.findIndex(({ name }) => name === 'Login');
  if (index > 1) back(routes[index]);
  return index > 1;
};

/** Replaces all open screens; the last of the list is shown. */
export const reset = (routes: OpenRoute[]) => {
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
