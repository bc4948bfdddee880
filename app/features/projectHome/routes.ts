import { type ModuleScreenMap, noHeader } from '#/core/routes';
import Advertising from './Advertising';
import { homeTabs } from './firstScreens';
import Introduction from './Introduction';

export interface TabRoutes {
  Project: undefined;
  Discovery: { showRedDot?: boolean } | undefined;
  Create: { refresh?: () => void } | undefined;
  Scheme: undefined;
  UserCenter: undefined;
}

declare module '#/core/navigation' {
  interface Routes extends TabRoutes {
    Advertising: undefined;
    /** `screen`: the tab to begin with. */
    HomeTabs: { screen?: keyof TabRoutes } | undefined;
    Introduction: undefined;
  }
}

export const projectHomeRoutes = {
  default: {
    default: {
      Advertising: { screen: Advertising, navigationOptions: noHeader },
      HomeTabs: { screen: homeTabs, navigationOptions: noHeader },
      Introduction: { screen: Introduction, navigationOptions: noHeader },
    },
  },
} satisfies ModuleScreenMap;
