import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

declare module '#/core/navigation' {
  interface Routes {
    /** `getVlanMode`: has the switch's page read the mode again. */
    DevDetailInfoSetVlanListMore: SwitchScreenParams & { getVlanMode?: () => unknown };
    DevDetailInfoSetAggregation: SwitchScreenParams & {
      aggregationData?: object[];
      /** Loop prevention of the switch, and what turns it on or off. */
      isEnableLoop?: boolean;
      antiLoop?: (isOn: boolean, isAsked?: boolean) => unknown;
      aggregatePortAbility?: { memberNum: number; total: number };
    };
  }
}

const later = { screen: lazyScreen(() => import('#/components/screen/LaterPage')) };

export const switchVlanRoutes = {
  default: { default: { DevDetailInfoSetVlanListMore: later, DevDetailInfoSetAggregation: later } },
} satisfies ModuleScreenMap;
