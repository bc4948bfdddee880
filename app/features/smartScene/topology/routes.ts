/*
 * Adds the screen `SmartSceneBusinessTopo` and its parameters to the typed routes, and maps its
 * name to a dynamic import, so that its module loads apart from this map.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkParams } from '#/model/store/NetworkTarget';

declare module '#/core/navigation' {
  interface Routes {
    /** `initVlan`: the VLAN to show first. */
    SmartSceneBusinessTopo: NetworkParams & {
      initVlan?: number | string;
      workId?: string;
      funcId?: string;
    };
  }
}

export const businessMapRoutes = {
  default: {
    default: {
      SmartSceneBusinessTopo: { screen: lazyScreen(() => import('./SmartSceneBusinessTopo')) },
    },
  },
} satisfies ModuleScreenMap;
