import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { IptvItem, SceneApplicationItem, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { BusinessParams } from '../area/routes';

declare module '#/core/navigation' {
  interface Routes {
    SmartSceneLineNetConfig: BusinessParams & {
      applicationList?: SceneApplicationItem[];
      hasTopoSuccess?: boolean;
      /** Explains at once what such a network is for. */
      isFirstEnter?: boolean;
      onlyRead?: boolean;
    };
    SmartSceneIPTV: {
      network: NetworkRecord;
      fromNimbo?: boolean;
      /** Television as it is, closed where there is none. */
      initialData: IptvItem;
      allItemList?: SceneBusinessItem[];
      loadData?: BusinessParams['loadData'];
    };
    /** `setCurrentScene` hears what the network is for from now on. */
    SmartSceneSet: { network: NetworkRecord; setCurrentScene?: (scene: { key: string }) => void };
  }
}

export const smartSceneEditorRoutes = {
  default: {
    default: {
      SmartSceneLineNetConfig: { screen: lazyScreen(() => import('./SmartSceneLineNetConfig')) },
      SmartSceneIPTV: { screen: lazyScreen(() => import('./SmartSceneIPTV')) },
      SmartSceneSet: { screen: lazyScreen(() => import('./SmartSceneSet')) },
    },
  },
} satisfies ModuleScreenMap;
