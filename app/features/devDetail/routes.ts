import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import type { DevicePage } from './common/devicePage';

declare module '#/core/navigation' {
  interface Routes {
    NetDevInfo: NetworkTarget & {
      localOnly?: boolean;
      /** Shows only the devices of one model or one layer of the topology. */
      info?: { title?: string; type?: string; productClass?: string; workRole?: string };
      /** Devices with alarms. If given, a press on a device opens its alarms. With `LOQ` the list shows only these. */
      exceptionList?: DeviceRecord[];
      LOQ?: boolean;
      refresh?: () => void;
      PanRes?: boolean;
    };
    VuDetailInfo: DevicePage;
    /** `isIntlKUMAVU`: it is part of another page, which has the header and the actions. */
    KovDetailInfo: DevicePage & { isIntlKUMAVU?: boolean };
    /** The page of a switch sets these for its tools. */
    DevDetailInfo: DevicePage & {
      onPressRefsh?: (kind?: string, wait?: number) => unknown;
      amendPort?: (port: number, change: Partial<SwitchPort>) => void;
      isNewSwitch?: boolean;
    };
    DevDetailInfoACEn: DevicePage;
    /** `controller`: the serial number of its controller, if known. */
    FitAPDetailInfoEn: DevicePage & { controller?: string };
    WimDetailInfo: DevicePage;
    DiagnosisInfoList: DevicePage;
    /** The device's own web pages at `url`, reached through a tunnel. */
    DeviceWeb: { network: NetworkRecord; item: DeviceRecord; url: string; tunnelId: string; webPwd?: string };
  }
}

const screens = {
  NetDevInfo: { screen: lazyScreen(() => import('./list/NetDevInfo')) },
  VuDetailInfo: { screen: lazyScreen(() => import('./gateway/VuDetailInfo')) },
  KovDetailInfo: { screen: lazyScreen(() => import('./gateway/KovDetailInfo')) },
  DevDetailInfo: { screen: lazyScreen(() => import('./switch/DevDetailInfo')) },
  WimDetailInfo: { screen: lazyScreen(() => import('./common/DeviceBasics')) },
  DeviceWeb: { screen: lazyScreen(() => import('./common/DeviceWeb')) },
};

export const devDetailRoutes = { default: { default: screens } } satisfies ModuleScreenMap;
