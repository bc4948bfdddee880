import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { BalanceGroup } from '#/services/cloud/loadBalance';

declare module '#/core/navigation' {
  interface Routes {
    /** It always works through the cloud. */
    FiveGfirstIndex: NetworkTarget;
    StaLoadBalance: NetworkTarget;
    /** `balanceList`: all groups. `loadbalance`: the one that is edited. */
    StaLoadBalanceAdd: NetworkTarget & { balanceList: BalanceGroup[]; isEdit: boolean; loadbalance?: BalanceGroup };
  }
}

export const fiveGfirstRoutes = {
  default: { default: { FiveGfirstIndex: { screen: lazyScreen(() => import('./FiveGfirstIndex')) } } },
} satisfies ModuleScreenMap;

export const loadBalanceRoutes = {
  default: {
    default: {
      StaLoadBalance: { screen: lazyScreen(() => import('./StaLoadBalance')) },
      StaLoadBalanceAdd: { screen: lazyScreen(() => import('./StaLoadBalanceAdd')) },
    },
  },
} satisfies ModuleScreenMap;
