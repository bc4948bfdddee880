import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { VlanEntry } from '#/services/switch/SwitchPort';

export type Joining = SwitchScreenParams & {
  /** Whether the switch prevents loops now. */
  isEnableLoop?: () => Promise<boolean>;
  /** Turns loop prevention off if it `isOn`, else on. */
  antiLoop?: (isOn: boolean, isAsked?: boolean) => unknown;
  /** How many ports the switch joins at most, and how many groups it can have. */
  aggregatePortAbility?: { memberNum: number; total: number };
};

/** `getVlanList`: has the previous screen read its VLANs again. */
export type WithVlans = SwitchScreenParams & { getVlanList?: () => unknown };

declare module '#/core/navigation' {
  interface Routes {
    /** `key` "addVlan" only adds a VLAN; `vlanItem` is proposed for the ports. */
    DevDetailInfoSetVlanListMore: WithVlans & { key?: 'addVlan'; vlanItem?: VlanEntry; getVlanMode?: () => unknown };
    DevDetailInfoSetVlanList: WithVlans;
    /** The same as `key` "addVlan", as a route of its own for screens on top of that one. */
    DevDetailInfoAddVlan: WithVlans;
    DevDetailInfoSetVlan: SwitchScreenParams & { vlanValue: number | string; setVlanObj: (vlan: number) => void };
    DevDetailInfoSetAggregation: Joining & { aggregationData?: object[] };
    DevDetailInfoSetAggregationList: Joining;
  }
}

export const switchVlanRoutes = {
  default: {
    default: {
      DevDetailInfoSetVlanListMore: { screen: lazyScreen(() => import('./DevDetailInfoSetVlanListMore')) },
      DevDetailInfoSetVlanList: { screen: lazyScreen(() => import('./DevDetailInfoSetVlanList')) },
      DevDetailInfoAddVlan: { screen: lazyScreen(() => import('./NewVlan')) },
      DevDetailInfoSetVlan: { screen: lazyScreen(() => import('./DevDetailInfoSetVlan')) },
      DevDetailInfoSetAggregation: { screen: lazyScreen(() => import('./DevDetailInfoSetAggregation')) },
      DevDetailInfoSetAggregationList: { screen: lazyScreen(() => import('./DevDetailInfoSetAggregationList')) },
    },
  },
} satisfies ModuleScreenMap;
