/*
 * Connects the pages for projects of older wireless bridges to navigation. The module augmentation
 * gives each route name its parameter type, and `olderBridgeRoutes` maps the same names to
 * screens, so a new page needs an entry in both. Every screen is handed to `lazyScreen` as a
 * dynamic import, which keeps this module from importing the pages statically. `satisfies` checks
 * the map against `ModuleScreenMap` without widening its type.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';

declare module '#/core/navigation' {
  interface Routes {
    NetBrideProject: undefined;
    /** `name`: opens this project instead of the current one. */
    NetBrideProjectDetail: { name?: string } | undefined;
    ProjectDetail: { name?: string } | undefined;
    AddProject: undefined;
    AddProjectSuccess: undefined;
    AddGroup: undefined;
    AddGroupSuccess: undefined;
    creatNetBrideLead: undefined;
    NetBrideLead: undefined;
    /**
     * The parameters may be missing altogether, so the page can't rely on a `mac`.
     */
    NetBrideDetail: { mac: string } | undefined;
    /** `isDetail`: opened from the bridge's own page, and returns there. */
    Upgrade: { mac: string; isDetail?: boolean } | undefined;
    UpgradeSuccess: { isDetail?: boolean } | undefined;
    /** `reFreshConfig` gets the addresses when they are saved. */
    cameraIP: { validCameraIP?: string[]; reFreshConfig: (validCameraIP: string[]) => void } | undefined;
    SelectPingDevice: undefined;
  }
}

/**
 * Two route names share this one object, so both open the same page. Their parameter types above
 * have to stay alike.
 */
const projectDetail = { screen: lazyScreen(() => import('./NetBrideProjectDetail')) };

/**
 * A loader resolves to an object with the screen under `default`. `./Added` and `./Guide` each
 * hold two screens as named exports, so their loaders wrap the wanted one in such an object.
 */
export const olderBridgeRoutes = {
  default: {
    default: {
      NetBrideProject: { screen: lazyScreen(() => import('./NetBrideProject')) },
      NetBrideProjectDetail: projectDetail,
      ProjectDetail: projectDetail,
      AddProject: { screen: lazyScreen(() => import('./AddProject')) },
      AddProjectSuccess: { screen: lazyScreen(async () => ({ default: (await import('./Added')).AddProjectSuccess })) },
      AddGroup: { screen: lazyScreen(() => import('./AddGroup')) },
      AddGroupSuccess: { screen: lazyScreen(async () => ({ default: (await import('./Added')).AddGroupSuccess })) },
      creatNetBrideLead: { screen: lazyScreen(async () => ({ default: (await import('./Guide')).CreatNetBrideLead })) },
      NetBrideLead: { screen: lazyScreen(async () => ({ default: (await import('./Guide')).NetBrideLead })) },
      NetBrideDetail: { screen: lazyScreen(() => import('./NetBrideDetail')) },
      Upgrade: { screen: lazyScreen(() => import('./Upgrade')) },
      UpgradeSuccess: { screen: lazyScreen(() => import('./UpgradeSuccess')) },
      cameraIP: { screen: lazyScreen(() => import('./CameraIP')) },
      SelectPingDevice: { screen: lazyScreen(() => import('./SelectPingDevice')) },
    },
  },
} satisfies ModuleScreenMap;
