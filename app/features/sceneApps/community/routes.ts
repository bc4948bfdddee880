import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { CommunityDevice, CommunityKind, CommunityWarning } from '#/services/cloud/smartCommunity';

type KindParams = NetworkParams & { detailType: CommunityKind };

declare module '#/core/navigation' {
  interface Routes {
    CommunityItemList: KindParams;
    /** `itemInfo`: the device itself, or a warning about it. */
    CommunityItemDetail: KindParams & { itemInfo: CommunityDevice | CommunityWarning };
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
