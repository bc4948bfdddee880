/*
 * Turns a table of import functions into routes, with one and the same set of screens for both
 * editions.
 */
import type { ComponentType } from 'react';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

/**
 * Each import waits inside a function, so listing a screen here doesn't load its module. The key
 * becomes the route's name.
 */
const screens: Record<string, () => Promise<{ default: ComponentType }>> = {
  ChartDemo: () => import('./ChartDemo'),
  WebChartDemo: () => import('./WebChartDemo'),
  MediaDemo: () => import('./MediaDemo'),
  WebPageDemo: () => import('./WebPageDemo'),
  TopologyDemo: () => import('./TopologyDemo'),
  TopologyMapDemo: () => import('./TopologyMapDemo'),
};

const all = Object.fromEntries(Object.entries(screens).map(([name, load]) => [name, { screen: lazyScreen(load) }]));

/** The gallery's screens for charts, drawings, pictures and web pages. */
export const pageDemoRoutes: ModuleScreenMap = { default: { default: all }, intl: { default: all } };
