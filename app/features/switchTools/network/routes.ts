import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { SnoopSwitch } from './snooping';
import type { LoopParams } from './useLoopSwitches';

declare module '#/core/navigation' {
  interface Routes {
    LoopSwitch: LoopParams & { fromNimbo: boolean };
    DhcpSnooping: NetworkTarget & {
      /** Managed switches that support it, too. */
      isNewSwitchSnList?: string[];
      /** False: ports are not chosen here. */
      isShowPort?: boolean;
      /** Opens the device that an alarm names. Offered where no switch has the feature. */
      openDevice?: () => unknown;
      /** Gets whether it is on anywhere, and at which of the switches that could be read. */
      checkDhcpOpenStatus?: (isOn: boolean, switches: (SnoopSwitch['device'] & { isEnableDhcp: boolean })[]) => void;
    };
  }
}

export const switchNetworkRoutes = {
  default: {
    default: {
      LoopSwitch: { screen: lazyScreen(() => import('./LoopSwitch')) },
      DhcpSnooping: { screen: lazyScreen(() => import('./DhcpSnooping')) },
    },
  },
} satisfies ModuleScreenMap;
