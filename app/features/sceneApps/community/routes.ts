import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { CommunityDevice, CommunityKind, CommunityWarning } from '#/services/cloud/smartCommunity';

type Place = { network: NetworkRecord; fromNimbo?: boolean; detailType: CommunityKind };

declare module '#/core/navigation' {
  interface Routes {
    CommunityItemList: Place;
    /** `itemInfo`: the device itself, or a warning about it. */
    CommunityItemDetail: Place & { itemInfo: CommunityDevice | CommunityWarning };
  }
}

export const communityRoutes = {
  default: {
    default: {
      CommunityItemList: { screen: lazyScreen(() => import('./CommunityItemList')) },
      CommunityItemDetail: { screen: lazyScreen(() => import('./CommunityItemDetail')) },
    },
  },
} satisfies ModuleScreenMap;
