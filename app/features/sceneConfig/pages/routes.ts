import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkType } from '#/model/scene/config/getNetworkType';
import type { NetworkParams } from '#/model/store/NetworkTarget';

type Scene = NetworkParams & {
  /** The cloud's run that the configuration belongs to, or -1. */
  opsid?: number | string;
  /** The kind of device that leads the network. */
  masterType?: NetworkType;
};

declare module '#/core/navigation' {
  interface Routes {
    /** For a network without a scene. `totalDevCount`: how many devices were found when it was created. */
    PageSceneConfig: Scene & {
      sceneSelected?: string;
      isFirstEnter?: boolean;
      totalDevCount?: number;
      workId?: string;
      funcId?: string;
    };
    /** For a network without a gateway. */
    NoneGwConfig: Omit<Scene, 'masterType'> & {
      sceneSelected?: string;
      isFirstEnter?: boolean;
      deviceList?: DeviceRecord[];
    };
    /** `jumpStep`: the step to begin with, from 1. */
    PageSceneConfig2: Scene & { sceneSelected: string; isFirstEnter: boolean; jumpStep?: number };
  }
}

export const scenePageRoutes = {
  default: {
    default: {
      PageSceneConfig: { screen: lazyScreen(() => import('./PageSceneConfig')) },
      NoneGwConfig: { screen: lazyScreen(() => import('./NoneGwConfig')) },
      PageSceneConfig2: { screen: lazyScreen(() => import('./PageSceneConfig2')) },
    },
  },
} satisfies ModuleScreenMap;
