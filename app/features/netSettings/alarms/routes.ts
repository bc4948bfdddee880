import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

declare module '#/core/navigation' {
  interface Routes {
    EditAlarmOnOff: { network: NetworkRecord; fromNimbo?: boolean };
  }
}

export const alarmRoutes = {
  default: { default: { EditAlarmOnOff: { screen: lazyScreen(() => import('./EditAlarmOnOff')) } } },
} satisfies ModuleScreenMap;
