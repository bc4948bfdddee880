import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { VlanEntry } from '#/services/switch/SwitchPort';

/** Whether the switch prevents loops now, and what turns that on or off. */
export type Joining = SwitchScreenParams & {
  isEnableLoop?: () => Promise<boolean>;
  antiLoop?: (isOn: boolean, isAsked?: boolean) => unknown;
  /** How many ports the switch joins at most, and how many groups it can have. */
  aggregatePortAbility?: { memberNum: number; total: number };
};

/** `getVlanList`: has the screen before read its VLANs again. */
export type WithVlans = SwitchScreenParams & { getVlanList?: () => unknown };

declare module '#/core/navigation' {
  interface Routes {
    /** `key` "addVlan" only adds a VLAN; `vlanItem` is proposed for the ports. */
    DevDetailInfoSetVlanListMore: WithVlans & { key?: 'addVlan'; vlanItem?: VlanEntry; getVlanMode?: () => unknown };
    DevDetailInfoSetVlanList: WithVlans;
    /** The same as `key` "addVlan", for screens that lie over that one. */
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
