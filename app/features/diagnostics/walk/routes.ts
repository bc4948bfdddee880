/*
 * Names the walk's three screens and types the parameters that each is opened with. Each screen's
 * module is imported through `lazyScreen`, not at the top.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { TopoInfo } from '#/model/topology/topoInfo';
import type { NetCheckTest } from './walkTypes';

type WalkParams = { network: NetworkRecord; topoType?: string; topoInfo?: TopoInfo };

/**
 * Merges into the app-wide `Routes`, so the names here must match the keys of `netCheckRoutes`.
 */
declare module '#/core/navigation' {
  interface Routes {
    NetCheckIndex: WalkParams;
    /** `earlierWalk`: an unfinished walk to continue. */
    MoveCheck: WalkParams & { earlierWalk?: NetCheckTest };
    /**
     * Unlike `earlierWalk`, `testData` is required: the report can't be opened without a walk.
     */
    NetCheckReport: WalkParams & { testData: NetCheckTest };
  }
}

export const netCheckRoutes = {
  default: {
    default: {
      NetCheckIndex: { screen: lazyScreen(() => import('./NetCheckIndex')) },
      MoveCheck: { screen: lazyScreen(() => import('./MoveCheck')) },
      NetCheckReport: { screen: lazyScreen(() => import('./NetCheckReport')) },
    },
  },
} satisfies ModuleScreenMap;
