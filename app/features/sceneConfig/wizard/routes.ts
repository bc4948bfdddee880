import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { SceneApplicationItem, SceneBusinessItem, SsidSchedule } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { VirtualDevice } from '#/services/cloud/topology';
import type { Candidate } from './devices/choice';

type Opened = { network: NetworkRecord; fromNimbo?: boolean };

/** Opened on the way from the creation of a network, and not from its page. */
type Wizard = Opened & { isFirstEnter?: boolean };

/** What belongs to which analysis. */
type Tags = { workId?: string; funcId?: string };

/** A configuration that the cloud has taken. `startSetTime`: seconds since the epoch, from before it was sent. */
type Pushed = Wizard & {
  startSetTime: number;
  /** How long the cloud thinks that the devices take, in seconds. */
  confPredictSecond?: number;
  /** Empty: those that are online. */
  allDeviceList?: DeviceRecord[];
};

/** The networks that were set up. */
export type ScenePlan = { wirelessList: SceneBusinessItem[]; lineNetList: SceneBusinessItem[] };

/** What a network without a gateway was set up with. */
export type NoneGwConf = ScenePlan & { upLinkStatus: { status: string } };

/** Reads the page anew that began the change. */
type Reload = (update?: { name?: string; status?: boolean | string }) => void;

/** The times of a Wi-Fi. */
export type SsidTimes = { wlanId?: number; tmngt: SsidSchedule };

declare module '#/core/navigation' {
  interface Routes {
    /** What the network is for. `opsid`: the cloud's run that measures how a network is made; -1 outside of one. */
    PageSceneSelector: Wizard & { opsid: number | string };
    /** `showAddDev`: the network has no gateway; left out, its devices tell. */
    PageTopoFind: Wizard &
      Tags & {
        sceneSelected?: string;
        opsid?: number | string;
        totalDevCount?: number;
        resultDeviceList?: DeviceRecord[];
        showAddDev?: boolean;
      };
    /** With `loqDevList` switches are chosen, else gateways. */
    PageSelectDev: Opened & {
      /** The business that they carry. */
      workName?: string;
      devSelected?: Pick<Candidate, 'serialNumber'>[];
      loqDevList?: Candidate[];
      gwDevList?: Candidate[];
      canSelectVirualDev?: boolean;
      virtualDevList?: VirtualDevice[];
      virtualDevSelected?: VirtualDevice[];
      hasTopoSuccess?: boolean;
      getSelectDev?: (devices: Candidate[], virtualDevices: VirtualDevice[]) => void;
    };
    /** Serial numbers of access points. */
    KivSelectPage: Opened & { kivSelected?: string[]; refresh: (change: { kivSelected: string[] }) => void };
    /** What users change comes back once they confirm it. */
    PageSsidTime: Opened & {
      initialData?: SceneApplicationItem;
      wirelessList: SceneBusinessItem[];
      checkSsidTimeOpenStatus: (isOpen: boolean, list: SsidTimes[]) => void;
    };
    PageSceneSetResult: Pushed & {
      opsid?: number | string;
      sceneSelected?: string;
      plan?: ScenePlan;
      noneGwConf?: NoneGwConf;
    };
    PageSceneSetSuccess: Wizard & Tags & { plan?: ScenePlan };
    NoneGwSetSuccess: Wizard & NoneGwConf;
    /** `updateData` reads the scene's businesses anew. Times are milliseconds. */
    SmartSceneSetProcess: Pushed &
      Tags & {
        startTime?: number;
        startConfTime?: number;
        updateData?: () => void;
        loadData?: Reload;
        workType?: SceneBusinessItem['workType'];
      };
    SmartSceneSetSuccess: Wizard &
      Tags & {
        startTime?: number;
        startConfTime?: number;
        endConfTime?: number;
        usedTimeMs?: number;
        loadData?: Reload;
        workType?: SceneBusinessItem['workType'];
        /** Seconds. */
        costTime: number;
        /** How many devices don't have the change yet. */
        offline: number;
      };
  }
}

export const sceneWizardRoutes = {
  default: {
    default: {
      PageSceneSelector: { screen: lazyScreen(() => import('./PageSceneSelector')) },
      PageTopoFind: { screen: lazyScreen(() => import('./PageTopoFind')) },
      PageSelectDev: { screen: lazyScreen(() => import('./PageSelectDev')) },
      KivSelectPage: { screen: lazyScreen(() => import('./KivSelectPage')) },
      PageSsidTime: { screen: lazyScreen(() => import('./PageSsidTime')) },
      PageSceneSetResult: { screen: lazyScreen(() => import('./PageSceneSetResult')) },
      PageSceneSetSuccess: { screen: lazyScreen(() => import('./PageSceneSetSuccess')) },
      NoneGwSetSuccess: { screen: lazyScreen(() => import('./NoneGwSetSuccess')) },
      SmartSceneSetProcess: { screen: lazyScreen(() => import('./SmartSceneSetProcess')) },
      SmartSceneSetSuccess: { screen: lazyScreen(() => import('./SmartSceneSetSuccess')) },
    },
  },
} satisfies ModuleScreenMap;
