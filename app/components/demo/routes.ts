/*
 * Registers the gallery's screens twice over: as values, which give each route a lazily loaded
 * screen, and as types, which make the route names known to navigation. Both come from the same
 * two tables, so a new entry in either gets its type without further work.
 */
import type { ComponentType } from 'react';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

/**
 * Merges the names into the navigation module's own Routes. The value undefined means that a route
 * takes no parameters.
 */
declare module '#/core/navigation' {
  interface Routes extends Record<keyof typeof controls | keyof typeof pages, undefined> {
    /**
     * These two names are in neither table, so they are declared by hand.
     */
    KitDemo: undefined;
    comonComponents: undefined;
  }
}

/**
 * Takes a function, not a promise, so that the import doesn't start while the tables are being
 * built. The module must have the screen as its default export.
 */
const demo = (load: () => Promise<{ default: ComponentType }>) => ({ screen: lazyScreen(load) });

/** The gallery's controls. */
const controls = {
  ActionSheetDemo: demo(() => import('./ActionSheetDemo')),
  ActivityIndicatorDemo: demo(() => import('./ActivityIndicatorDemo')),
  AreaDemo: demo(() => import('./AreaDemo')),
  BadgeDemo: demo(() => import('./BadgeDemo')),
  ButtonDemo: demo(() => import('./ButtonDemo')),
  CheckboxDemo: demo(() => import('./CheckboxDemo')),
  InputItemDemo: demo(() => import('./InputItemDemo')),
  ModalDemo: demo(() => import('./ModalDemo')),
  NoticeBarDemo: demo(() => import('./NoticeBarDemo')),
  PopoverDemo: demo(() => import('./PopoverDemo')),
  ProgressDemo: demo(() => import('./ProgressDemo')),
  RadioDemo: demo(() => import('./RadioDemo')),
  SliderDemo: demo(() => import('./SliderDemo')),
  StepperDemo: demo(() => import('./StepperDemo')),
  StepsDemo: demo(() => import('./StepsDemo')),
  SwipeActionDemo: demo(() => import('./SwipeActionDemo')),
  SwitchDemo: demo(() => import('./SwitchDemo')),
  TextareaItemDemo: demo(() => import('./TextareaItemDemo')),
  ToastDemo: demo(() => import('./ToastDemo')),
};

/** The gallery's charts, drawings, pictures and web pages. */
const pages = {
  ChartDemo: demo(() => import('./ChartDemo')),
  WebChartDemo: demo(() => import('./WebChartDemo')),
  MediaDemo: demo(() => import('./MediaDemo')),
  WebPageDemo: demo(() => import('./WebPageDemo')),
  TopologyDemo: demo(() => import('./TopologyDemo')),
};

// The same in every edition and language.
export const uiDemoRoutes = { default: { default: controls }, intl: { default: controls } } satisfies ModuleScreenMap;
/**
 * Checks the shape with satisfies, which keeps the exact route names in the type, where an
 * annotation would widen them.
 */
export const pageDemoRoutes = { default: { default: pages }, intl: { default: pages } } satisfies ModuleScreenMap;
