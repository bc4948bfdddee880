/*
 * Makes the screens for cloud optimisation known to the navigation: the interface gives each name
 * its parameters, and the map gives it a screen. Both lists must use the same names.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { RrmOperation } from './ratioConfig';

type NetworkOnly = { network: NetworkRecord };

/**
 * Merges with the `Routes` declared there, adding to its names without replacing them.
 */
declare module '#/core/navigation' {
  interface Routes {
    OptimizeNetSwitchEn: NetworkOnly & {
      optimizeSwitch?: boolean;
      optimizeEnable?: boolean;
      scene?: string;
    };
    OptimizeNetEn: NetworkOnly;
    OptimizeNetDetailEn: NetworkOnly;
    OptimizeNetSettingEn: NetworkOnly;
    /**
     * `rrmDetail` is undefined when the controller has no scan yet.
     */
    OptimizeNetACEn: NetworkOnly & { rrmDetail?: RrmOperation };
    OptimizeLogACEn: NetworkOnly;
    MixOptimizeHome: NetworkOnly & { fromNimbo: boolean };
  }
}

/**
 * Each `import()` stands inside a function, so a screen's code is not loaded with this map.
 * `satisfies` checks the shape but keeps the exact names in the type.
 */
export const cloudOptimizeRoutes = {
  default: { default: {} },
  intl: {
    default: {
      OptimizeNetSwitchEn: { screen: lazyScreen(() => import('./OptimizeNetSwitchEn')) },
      OptimizeNetEn: { screen: lazyScreen(() => import('./OptimizeNetEn')) },
      OptimizeNetDetailEn: { screen: lazyScreen(() => import('./OptimizeNetDetailEn')) },
      OptimizeNetSettingEn: { screen: lazyScreen(() => import('./OptimizeNetSettingEn')) },
      OptimizeNetACEn: { screen: lazyScreen(() => import('./OptimizeNetACEn')) },
      OptimizeLogACEn: { screen: lazyScreen(() => import('./OptimizeLogACEn')) },
      MixOptimizeHome: { screen: lazyScreen(() => import('./MixOptimizeHome')) },
    },
  },
} satisfies ModuleScreenMap;
