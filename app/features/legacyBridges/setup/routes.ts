/*
 * Declares the setup screens twice under the same names: as types, for the parameters that each
 * accepts, and as values, for the component that each loads.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { Peer } from '../projects/oneBridge';
import type { AddressedBridge, ExaminedBridge, LinkedBridge, SetupBridge } from './SetupBridge';

/**
 * Merges with the Routes interface of the navigation module, so that calls such as push are
 * checked against these parameters. A new screen needs an entry here and one in the map below.
 */
declare module '#/core/navigation' {
  interface Routes {
    NetBrideGroupDetail: undefined;
    // The steps to add a bridge. Each passes on what it knows of it.
    ScanCode: undefined;
    NetBrideManage: SetupBridge | undefined;
    NetBrideConfigWarn: ExaminedBridge | undefined;
    NetBrideConnectStatus: SetupBridge | undefined;
    NetBrideConfig: LinkedBridge | undefined;
    NetBrideConfigNext: AddressedBridge | undefined;
    NetBrideConfigSuccess: { mac: string; wdsList: Peer[] } | undefined;
  }
}

/**
 * The imports sit inside functions, so a screen's module loads only on demand. `satisfies` checks
 * the shape but keeps the exact screen names in the type.
 */
export const olderBridgeSetupRoutes = {
  default: {
    default: {
      NetBrideGroupDetail: { screen: lazyScreen(() => import('./NetBrideGroupDetail')) },
      ScanCode: { screen: lazyScreen(() => import('./ScanCode')) },
      NetBrideManage: { screen: lazyScreen(() => import('./NetBrideManage')) },
      NetBrideConfigWarn: { screen: lazyScreen(() => import('./NetBrideConfigWarn')) },
      NetBrideConnectStatus: { screen: lazyScreen(() => import('./NetBrideConnectStatus')) },
      NetBrideConfig: { screen: lazyScreen(() => import('./NetBrideConfig')) },
      NetBrideConfigNext: { screen: lazyScreen(() => import('./NetBrideConfigNext')) },
      NetBrideConfigSuccess: { screen: lazyScreen(() => import('./NetBrideConfigSuccess')) },
    },
  },
} satisfies ModuleScreenMap;
