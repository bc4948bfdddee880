import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { IptvItem, SceneApplicationItem, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { BusinessParams } from '../area/routes';

declare module '#/core/navigation' {
  interface Routes {
    SmartSceneLineNetConfig: BusinessParams & {
      applicationList?: SceneApplicationItem[];
      hasTopoSuccess?: boolean;
      /** Opens with an explanation of wired networks. */
      isFirstEnter?: boolean;
      onlyRead?: boolean;
    };
    SmartSceneIPTV: NetworkParams & {
      /** Television as it is now. `isOpen` is false if there is none. */
      initialData: IptvItem;
      allItemList?: SceneBusinessItem[];
      loadData?: BusinessParams['loadData'];
    };
    /** `setCurrentScene` gets the chosen scene. */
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
