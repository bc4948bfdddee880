import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import type { DevicePage } from '../common/devicePage';
import type { CameraPort } from './switch/cameraPorts';

/** What the pages for a switch's ports are opened with. */
type SwitchPortsParams = {
  network: NetworkRecord;
  sn: string;
  /** The switch. */
  device: DeviceRecord;
  deviceName: string;
  /** Without it, times are shown on the phone's clock. */
  timezone?: string | null;
};

declare module '#/core/navigation' {
  interface Routes {
    DevDetailInfoEn: DevicePage;
    DevDetailInfoVUEn: DevicePage;
    DevDetailInfoSwitchEn: DevicePage;
    SwitchPortListEn: SwitchPortsParams;
    SwitchPortDetailEn: SwitchPortsParams & {
      item: CameraPort & { name: string };
      portStatus: 'Up' | 'Down' | 'Abnormal';
      portImageColor: string;
    };
  }
}

export const cloudDeviceRoutes = {
  default: { default: {} },
  intl: {
    default: {
      DevDetailInfoEn: { screen: lazyScreen(() => import('./DevDetailInfoEn')) },
      DevDetailInfoVUEn: { screen: lazyScreen(() => import('./gateway/DevDetailInfoVUEn')) },
      DevDetailInfoSwitchEn: { screen: lazyScreen(() => import('./switch/DevDetailInfoSwitchEn')) },
      SwitchPortListEn: { screen: lazyScreen(() => import('./switch/SwitchPortListEn')) },
      SwitchPortDetailEn: { screen: lazyScreen(() => import('./switch/SwitchPortDetailEn')) },
    },
  },
} satisfies ModuleScreenMap;
