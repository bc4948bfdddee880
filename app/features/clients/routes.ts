import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { StaInfo } from '#/model/clients/getStaInfoList';
import type { MacEntry } from '#/model/clients/staFilter';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkTarget } from '#/model/store/NetworkTarget';
import type { Ssid } from '#/services/device/wireless';

/** `AP_LIMIT`: the most entries that one list takes. */
type Limited = { limit: { AP_LIMIT?: number | string } };

declare module '#/core/navigation' {
  interface Routes {
    /** `staType` "weakSignal": only clients with a weak signal, on site. `info`: only the clients of this device. */
    NetStaInfo: NetworkTarget & { staType?: string; info?: DeviceRecord };
    StaDetailInfo: NetworkTarget & { item: StaInfo; title?: string };
    OpenKestro: NetworkTarget & { title?: string };
    StaBlackWhiteList: NetworkTarget;
    /** The filter of the whole network, or that of one SSID. */
    StaBlackWhiteDetail: NetworkTarget &
      Limited & { isGlobal: boolean; clickSsid?: Ssid; ssidList: Ssid[]; templateId: number | string };
    /** `ssidName`: the Wi-Fi that the list is for, unless it is for all. */
    StaBlackWhiteAdd: NetworkTarget &
      Limited & { ssidName?: string; macList: MacEntry[]; callBack: (added: MacEntry[]) => void };
  }
}

export const staToolRoutes = {
  default: {
    default: {
      NetStaInfo: { screen: lazyScreen(() => import('./terminals/NetStaInfo')) },
      StaDetailInfo: { screen: lazyScreen(() => import('./terminals/StaDetailInfo')) },
      OpenKestro: { screen: lazyScreen(() => import('./terminals/OpenKestro')) },
      StaBlackWhiteList: { screen: lazyScreen(() => import('./terminals/StaBlackWhiteList')) },
      StaBlackWhiteDetail: { screen: lazyScreen(() => import('./terminals/StaBlackWhiteDetail')) },
      StaBlackWhiteAdd: { screen: lazyScreen(() => import('./terminals/StaBlackWhiteAdd')) },
    },
  },
} satisfies ModuleScreenMap;
