import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { SwitchPort } from '#/services/switch/SwitchPort';
import type { DevicePage } from './common/devicePage';

declare module '#/core/navigation' {
  interface Routes {
    NetDevInfo: {
      network: NetworkRecord;
      fromNimbo: boolean;
      localOnly?: boolean;
      /** Keeps the devices of one model or one layer of the topology. */
      info?: { title?: string; type?: string; productClass?: string; workRole?: string };
      /** Devices with alarms: a row then opens these. With `LOQ` the list shows no others. */
      exceptionList?: DeviceRecord[];
      LOQ?: boolean;
      refresh?: () => void;
      PanRes?: boolean;
    };
    VuDetailInfo: DevicePage;
    /** `isIntlKUMAVU`: another page holds it, with a header and actions of its own. */
    KovDetailInfo: DevicePage & { isIntlKUMAVU?: boolean };
    /** What tools of a switch call when they have changed it; its own page sets it. */
    DevDetailInfo: DevicePage & {
      onPressRefsh?: (kind?: string, wait?: number) => unknown;
      amendPort?: (port: number, change: Partial<SwitchPort>) => void;
      isNewSwitch?: boolean;
    };
    DevDetailInfoACEn: DevicePage;
    /** `controller`: the serial number of the one that manages it, where that is known. */
    FitAPDetailInfoEn: DevicePage & { controller?: string };
    WimDetailInfo: DevicePage;
    DiagnosisInfoList: DevicePage;
    /** The device's own pages at this address, with the tunnel that leads there. */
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
