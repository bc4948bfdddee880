import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { SceneApplicationItem, SceneBusinessItem, SsidSchedule } from '#/model/scene/config/SceneWorkConfig';
import type { NetworkParams } from '#/model/store/NetworkTarget';
import type { VirtualDevice } from '#/services/cloud/topology';
import type { Candidate } from './devices/choice';

/** `isFirstEnter`: opened while the network is being created, and not from its page. */
type Wizard = NetworkParams & { isFirstEnter?: boolean };

/** Ids for usage statistics. */
type Tags = { workId?: string; funcId?: string };

/** A configuration that the cloud has accepted. */
type Pushed = Wizard & {
  /** When it was sent, in seconds since the epoch. */
  startSetTime: number;
  /** The cloud's estimate of how long the devices take, in seconds. */
  confPredictSecond?: number;
  /** The devices to show. If empty, those that are online. */
  allDeviceList?: DeviceRecord[];
};

/** The networks that were set up. */
export type ScenePlan = { wirelessList: SceneBusinessItem[]; lineNetList: SceneBusinessItem[] };

/** The configuration of a network without a gateway. */
export type NoneGwConf = ScenePlan & { upLinkStatus: { status: string } };

/** Reloads the page that has started the change. */
type Reload = (update?: { name?: string; status?: boolean | string }) => void;

/** The times of a Wi-Fi. */
export type SsidTimes = { wlanId?: number; tmngt: SsidSchedule };

declare module '#/core/navigation' {
  interface Routes {
    /** `opsid`: the cloud's run that measures the creation of the network, or -1. */
    PageSceneSelector: Wizard & { opsid: number | string };
    /** `showAddDev`: whether the network has no gateway. If left out, the devices show that. */
    PageTopoFind: Wizard &
      Tags & {
        sceneSelected?: string;
        opsid?: number | string;
        totalDevCount?: number;
        resultDeviceList?: DeviceRecord[];
        showAddDev?: boolean;
      };
    /** The user chooses switches if there are any in `loqDevList`, else gateways. */
    PageSelectDev: NetworkParams & {
      /** The business that uses the devices. */
      workName?: string;
      devSelected?: Pick<Candidate, 'serialNumber'>[];
      loqDevList?: Candidate[];
      gwDevList?: Candidate[];
      canSelectVirualDev?: boolean;
      virtualDevList?: VirtualDevice[];
      virtualDevSelected?: VirtualDevice[];
      hasTopoSuccess?: boolean;
      /** The user may only look at what is chosen. */
      isReadOnly?: boolean;
      getSelectDev?: (devices: Candidate[], virtualDevices: VirtualDevice[]) => void;
    };
    KivSelectPage: NetworkParams & {
      /** Serial numbers of access points. */
      kivSelected?: string[];
      /** The user may only look at what is chosen. */
      isReadOnly?: boolean;
      refresh: (change: { kivSelected: string[] }) => void;
    };
    /** `checkSsidTimeOpenStatus` gets the changes when the user confirms them. */
    PageSsidTime: NetworkParams & {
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
    /** `updateData` reloads the scene's businesses. Times are milliseconds. */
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
