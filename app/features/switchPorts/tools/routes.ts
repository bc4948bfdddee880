import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { SwitchPort } from '#/services/switch/SwitchPort';

/** `portListArr`: the panel's ports as one list. */
type WithPorts = SwitchScreenParams & { portListArr: SwitchPort[] };

declare module '#/core/navigation' {
  interface Routes {
    DevDetailInfoSetLinkDevType: SwitchScreenParams & { getPortLinkType?: () => unknown };
    DevDetailInfoSetLongDistance: SwitchScreenParams;
    DevDetailInfoSetMediaType: WithPorts;
    DevDetailL3Config: WithPorts;
    DevDetailL3StaticConfig: WithPorts;
  }
}

const later = { screen: lazyScreen(() => import('#/components/screen/LaterPage')) };

export const portToolRoutes = {
  default: {
    default: {
      DevDetailInfoSetLinkDevType: later,
      DevDetailInfoSetLongDistance: later,
      DevDetailInfoSetMediaType: later,
      DevDetailL3Config: later,
      DevDetailL3StaticConfig: later,
    },
  },
} satisfies ModuleScreenMap;
