import { lazyScreen } from '#/core/lazyScreen';
import type { ModuleScreenMap } from '#/core/routes';
import type { BridgeDetail, WdsPairDevice, WdsPairEntry } from '#/services/device/bridges/bridgeRecords';
import type { BridgeTarget } from '../access/BridgeAccess';
import type { NamedBridge } from './changePassword';
import type { BridgeConfigEntry } from './configEntries';

/** One bridge of a network. */
export type OneBridge = BridgeTarget & { curDev: WdsPairDevice | BridgeDetail };

declare module '#/core/navigation' {
  interface Routes {
    /** `apSn`: the bridge at the recorder. */
    BridgeDeviceDetail: BridgeTarget & { apSn?: string; curDev: WdsPairDevice | BridgeDetail; _reFresh?: () => void };
    BridgeNetConfig: OneBridge;
    /** `title`: the name of the setting. */
    BridgeRadioConfig: OneBridge & { title: string; configKey: BridgeConfigEntry['key'] };
    BridgeBandWidthConfig: OneBridge;
    BridgeMgrWifiConfig: BridgeTarget & { wifiName?: string };
    BridgeMgrPasswordConfig: BridgeTarget & { wifiName?: string; bridges: NamedBridge[] };
    BridgeBatchHostName: BridgeTarget & { wifiName?: string; wdsList: WdsPairEntry[]; wdsListIdx: string[] };
  }
}

export const bridgeDeviceRoutes = {
  default: {
    default: {
      BridgeDeviceDetail: { screen: lazyScreen(() => import('./BridgeDeviceDetail')) },
      BridgeNetConfig: { screen: lazyScreen(() => import('./BridgeNetConfig')) },
      BridgeRadioConfig: { screen: lazyScreen(() => import('./BridgeRadioConfig')) },
      BridgeBandWidthConfig: { screen: lazyScreen(() => import('./BridgeBandWidthConfig')) },
      BridgeMgrWifiConfig: { screen: lazyScreen(() => import('./BridgeMgrWifiConfig')) },
      BridgeMgrPasswordConfig: { screen: lazyScreen(() => import('./BridgeMgrPasswordConfig')) },
      BridgeBatchHostName: { screen: lazyScreen(() => import('./BridgeBatchHostName')) },
    },
  },
} satisfies ModuleScreenMap;
