/*
 * Declares which parameters the screens of the port tools take, and maps screen names to the
 * components that draw them. The types are merged into the app's `Routes` interface, from which
 * `ScreenProps` and `navigate` get the parameters of a screen by its name. The map gives each
 * screen as a dynamic import, so a tool's module is tied to its name without a static import here.
 */
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import type { L3InterfaceEntry } from '#/services/switch/webApi/switchCommand';
import type { Layer3, SecondaryAddress, ShownInterface } from './layer3/interfaces';
import type { StaticRouteEntry } from './staticRoutes/staticRoutes';

/** `portListArr`: the panel's ports as one list. */
type PortToolParams = SwitchScreenParams & { portListArr: SwitchPort[] };

/**
 * Merges with the interface that the navigation module exports and exists for the type checker
 * alone. It has no effect at run time.
 */
declare module '#/core/navigation' {
  interface Routes {
    /**
     * The result is `unknown`, so a screen has to narrow it before use.
     */
    DevDetailInfoSetLinkDevType: SwitchScreenParams & { getPortLinkType?: () => unknown };
    DevDetailInfoSetLongDistance: SwitchScreenParams;
    DevDetailInfoSetMediaType: PortToolParams;
    DevDetailL3Config: PortToolParams;
    /** `l3Config`: the interface to change. `totalIpNum` doesn't include its addresses. */
    DevDetailL3ConfigAdd: PortToolParams & Layer3 & { l3Config?: ShownInterface };
    /**
     * Takes only the data listed here instead of all `SwitchScreenParams`, so the screen can't
     * count on `item` or `fromNimbo`.
     */
    DevDetailL3ConfigSecondIp: {
      network: NetworkRecord;
      /** The interface's name. */
      name: string;
      secondaryIps: SecondaryAddress[];
      /** All interfaces, including this one. Their subnets can't be used. */
      l3ConfigList: (L3InterfaceEntry & Pick<ShownInterface, 'l3Name'>)[];
      /**
       * May be called without addresses, so whoever passes it has to handle `undefined`.
       */
      getFinalData: (addresses?: SecondaryAddress[]) => void;
    };
    DevDetailL3StaticConfig: PortToolParams;
    /** `routeConfig`: the route to change. */
    DevDetailL3StaticConfigAdd: PortToolParams & {
      /**
       * The routes as the list had them when the form opened. The form checks against them first,
       * and `storeRoute` checks again against a fresh read.
       */
      l3StaticRouteList: StaticRouteEntry[];
      /**
       * Left out for a new route.
       */
      routeConfig?: StaticRouteEntry;
    };
  }
}

/**
 * `satisfies` checks the shape of the map but keeps its exact keys in the type, which an
 * annotation would widen.
 */
export const portToolRoutes = {
  default: {
    default: {
      DevDetailInfoSetLinkDevType: { screen: lazyScreen(() => import('./DevDetailInfoSetLinkDevType')) },
      DevDetailInfoSetLongDistance: { screen: lazyScreen(() => import('./DevDetailInfoSetLongDistance')) },
      DevDetailInfoSetMediaType: { screen: lazyScreen(() => import('./DevDetailInfoSetMediaType')) },
      DevDetailL3Config: { screen: lazyScreen(() => import('./layer3/DevDetailL3Config')) },
      DevDetailL3ConfigAdd: { screen: lazyScreen(() => import('./layer3/DevDetailL3ConfigAdd')) },
      DevDetailL3ConfigSecondIp: { screen: lazyScreen(() => import('./layer3/DevDetailL3ConfigSecondIp')) },
      DevDetailL3StaticConfig: { screen: lazyScreen(() => import('./staticRoutes/DevDetailL3StaticConfig')) },
      DiagnosisInfoList: { screen: lazyScreen(() => import('./DiagnosisInfoList')) },
      DevDetailL3StaticConfigAdd: { screen: lazyScreen(() => import('./staticRoutes/DevDetailL3StaticConfigAdd')) },
    },
  },
} satisfies ModuleScreenMap;
