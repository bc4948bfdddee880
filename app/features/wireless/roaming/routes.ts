/*
 * Declares the parameters of the roaming pages and maps their route names to screens. The types
 * merge into the app's `Routes`, so `navigate` and `ScreenProps` check each page's parameters. The
 * pages for testing by walking and those for tuning have separate maps, and each screen is
 * imported through `lazyScreen`.
 */
import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { RoamOptimizeAp } from './tuning/RoamOptimizeAp';
import type { Configuration } from './tuning/service';
import type { RoamingEvent } from './walk/RoamingEvent';

type TopologyParams = { network: NetworkRecord; topoType?: string; topoInfo?: unknown };
/**
 * What the tuning pages hand on from step to step. `before` travels along unchanged beside the
 * edited `apList`, so that a later page can compare the two.
 */
type TuningStep = {
  network: NetworkRecord;
  /** False for the steps of a new configuration. */
  isEdit?: boolean;
  sceneType: string;
  apList: RoamOptimizeAp[];
  /** The configuration that the user has seen or sent last. */
  before: Configuration;
};

/**
 * Adds to the existing module's interface instead of replacing it. This works because the file has
 * imports of its own, which make it a module.
 */
declare module '#/core/navigation' {
  interface Routes {
    NetRoamingIndex: TopologyParams;
    /** `fromNimbo`: the devices are read from the cloud. */
    NetRoamingMove: NetworkTarget;
    NetRoamingResult: {
      title: string;
      allDeviceList: DeviceRecord[];
      historyRoaming: RoamingEvent[];
      countNumRoaming?: number;
    };
    RoamOptimizeStart: TopologyParams;
    /** `sceneArr`: names of kinds of places by their keys. */
    RoamSelectScene: Partial<TuningStep> & {
      /**
       * Required again, since `Partial` makes the fields of a step optional: the page can open
       * with nothing but the network.
       */
      network: NetworkRecord;
      sceneArr?: Record<string, string>;
      /**
       * Hands the choice back to the page that opened this one. A function can't be serialised, so
       * these parameters can't be stored or put into a link.
       */
      refreshCall?: (sceneType: string) => void;
    };
    /** `selectType`: what the access points are grouped by. */
    ApGroup: TuningStep & { selectType?: string; refreshCall?: (selectType: string, apList: RoamOptimizeAp[]) => void };
    RoamOptimizePage: TuningStep & { selectType: string; sceneArr?: Record<string, string> };
    RoamOptimizeSend: Omit<TuningStep, 'isEdit'> & { selectType: string };
  }
}

/**
 * `satisfies` checks the shape but keeps the exact route names in the type. A name here has to
 * match its key in `Routes`.
 */
export const roamingTestRoutes = {
  default: {
    default: {
      NetRoamingIndex: { screen: lazyScreen(() => import('./walk/NetRoamingIndex')) },
      NetRoamingMove: { screen: lazyScreen(() => import('./walk/NetRoamingMove')) },
      NetRoamingResult: { screen: lazyScreen(() => import('./walk/NetRoamingResult')) },
    },
  },
} satisfies ModuleScreenMap;

export const roamOptimizeRoutes = {
  default: {
    default: {
      RoamOptimizeStart: { screen: lazyScreen(() => import('./tuning/RoamOptimizeStart')) },
      RoamSelectScene: { screen: lazyScreen(() => import('./tuning/RoamSelectScene')) },
      ApGroup: { screen: lazyScreen(() => import('./tuning/ApGroup')) },
      RoamOptimizePage: { screen: lazyScreen(() => import('./tuning/RoamOptimizePage')) },
      RoamOptimizeSend: { screen: lazyScreen(() => import('./tuning/RoamOptimizeSend')) },
    },
  },
} satisfies ModuleScreenMap;
