import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { VlanEntry } from '#/services/switch/SwitchPort';

/** What the screens for groups of ports are opened with. */
export type GroupScreenParams = SwitchScreenParams & {
  /** Whether the switch prevents loops now. */
  isEnableLoop?: () => Promise<boolean>;
  /** Turns loop prevention off if it `isOn`, else on. */
  antiLoop?: (isOn: boolean, isAsked?: boolean) => unknown;
  /** How many ports the switch joins at most, and how many groups it can have. */
  aggregatePortAbility?: { memberNum: number; total: number };
};

/** What the screens for VLANs are opened with. `getVlanList`: has the previous screen read its VLANs again. */
export type VlanScreenParams = SwitchScreenParams & { getVlanList?: () => unknown };

declare module '#/core/navigation' {
  interface Routes {
    /** `key` "addVlan" only adds a VLAN; `vlanItem` is proposed for the ports. */
    DevDetailInfoSetVlanListMore: VlanScreenParams & {
      key?: 'addVlan';
      vlanItem?: VlanEntry;
      getVlanMode?: () => unknown;
    };
    DevDetailInfoSetVlanList: VlanScreenParams;
    /** The same as `key` "addVlan", as a route of its own for screens on top of that one. */
    DevDetailInfoAddVlan: VlanScreenParams;
    DevDetailInfoSetVlan: SwitchScreenParams & { vlanValue: number | string; setVlanObj: (vlan: number) => void };
    DevDetailInfoSetAggregation: GroupScreenParams & { aggregationData?: object[] };
    DevDetailInfoSetAggregationList: GroupScreenParams;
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
