import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { SetType } from './kinds';
import type { HealthTimeRule } from './schedule';

declare module '#/core/navigation' {
  interface Routes {
    HealthModePage: { network: NetworkRecord };
    HealthModeConfigIndex: { network: NetworkRecord; type: SetType };
    /** `ruleInfo`: the schedule as it is edited. */
    HealthTimeContainer: { network: NetworkRecord; setType: SetType; ruleInfo: HealthTimeRule };
    /** `oldTimeData`: the schedule that gets more times. */
    HealtModeCreate: { network: NetworkRecord; setType: SetType; type: 'add'; oldTimeData?: HealthTimeRule };
    /** `ruleInfo`: only the period at `index` of its day in `oldTimeData`. */
    HealtModeCreateEdit: {
      network: NetworkRecord;
      setType: SetType;
      type: 'edit';
      ruleInfo: HealthTimeRule;
      oldTimeData: HealthTimeRule;
      index: number;
    };
  }
}

export const healthModeRoutes = {
  default: {
    default: {
      HealthModePage: { screen: lazyScreen(() => import('./HealthModePage')) },
      HealthModeConfigIndex: { screen: lazyScreen(() => import('./HealthModeConfigIndex')) },
      HealthTimeContainer: { screen: lazyScreen(() => import('./HealthTimeContainer')) },
      HealtModeCreate: { screen: lazyScreen(() => import('./HealtModeCreate')) },
      HealtModeCreateEdit: { screen: lazyScreen(() => import('./HealtModeCreateEdit')) },
    },
  },
} satisfies ModuleScreenMap;
