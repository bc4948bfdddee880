/*
 * Adds `EditAlarmOnOff` to the typed routes and maps it to a screen that is imported dynamically,
 * through `lazyScreen`.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkParams } from '#/model/store/NetworkTarget';

declare module '#/core/navigation' {
  interface Routes {
    EditAlarmOnOff: NetworkParams;
  }
}

export const alarmRoutes = {
  default: { default: { EditAlarmOnOff: { screen: lazyScreen(() => import('./EditAlarmOnOff')) } } },
} satisfies ModuleScreenMap;
