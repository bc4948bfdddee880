/*
 * Registers the screens for making a quote, each loaded by its own dynamic import, and declares
 * the parameters that `navigate` accepts for them.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { SchemeRequest } from './schemeRecords';
import type { SchemeWish } from './schemeService';

type Step = { scheme: SchemeRequest };

/**
 * Merges these entries into the `Routes` of the navigation module. Their names must match the keys
 * of `schemeRoutes`.
 */
declare module '#/core/navigation' {
  interface Routes {
    /**
     * `isSecondTime`: skips the introduction. `selectTab`: 0 for new quotes, 1 for saved ones, which is the default.
     */
    MakeSchemes: { isSecondTime?: boolean; selectTab?: number } | undefined;
    MSPlaceSelectCurrency: Step;
    MSPlaceSelect: Step;
    MSSwitchSelect: Step;
    MSGatewaySelect: Step;
    /**
     * Takes either form of a wish: one with a `scheme`, or a ready-made quote's scene and grade,
     * as `WaySheet` sends it.
     */
    MSNameInput: SchemeWish;
  }
}

export const schemeRoutes = {
  default: {
    default: {
      MakeSchemes: { screen: lazyScreen(() => import('./MakeSchemes')) },
      MSPlaceSelectCurrency: { screen: lazyScreen(() => import('./MSPlaceSelectCurrency')) },
      MSPlaceSelect: { screen: lazyScreen(() => import('./MSPlaceSelect')) },
      MSSwitchSelect: { screen: lazyScreen(() => import('./MSSwitchSelect')) },
      MSGatewaySelect: { screen: lazyScreen(() => import('./MSGatewaySelect')) },
      MSNameInput: { screen: lazyScreen(() => import('./MSNameInput')) },
    },
  },
} satisfies ModuleScreenMap;
