/*
 * Flattens a network's layers and type counts into one summary object without fetching or changing
 * anything. The gateway, switch and access point layers supply the flags and lists, while the
 * overall online and offline numbers are summed from the product types. Missing layers are read as
 * empty ones, which makes the shape `none`.
 */
import { I18n } from '#/core/text/I18n';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { layerOf, topoTypeOf } from './layers';
import type { LayerMember, TopoType } from './TopoLayer';
import { sumCounts } from './typeCounts';

/** What the detail pages keep of a network's topology. */
export type TopoInfo = {
  fromNimbo: boolean;
  isConnected: 'fetching';
  deviceList: LayerMember[];
  masterList?: DeviceRecord[];
  mainDeviceSn?: string;
  /** The gateway's product type, or '' without one. */
  vuType: string;
  /**
   * Also true without any gateway, since it only tests for zero online ones; an empty `vuType`
   * tells the two cases apart.
   */
  isVuOffline: boolean;
  /** No access point and no switch is online. */
  isApAllOffline: boolean;
  topoType: TopoType;
  phase: TopoType;
  switchInfo: {
    display: boolean;
    onlineSwitch: number;
    offlineSwitch: number;
    totalSwitch: number;
    deviceImg: string;
    deviceTypeName: string;
  };
  onlineCount: number;
  offlineCount: number;
};

type CountedNetwork = Pick<NetworkRecord, 'layers' | 'productTypeCountList' | 'masterList' | 'mainDeviceSn'>;

/**
 * Returns the numbers and device lists that a network's pages show, from the layers of its devices: gateways, switches
 * and access points.
 */
export const buildTopoOldDataFromLayers = (network: CountedNetwork, fromNimbo: boolean): TopoInfo => {
  const { layers, productTypeCountList, masterList, mainDeviceSn } = network;
  const gateways = layerOf(layers, 'gwLayer');
  const switches = layerOf(layers, 'switchLayer');
  const aps = layerOf(layers, 'apLayer');
  // Access points push the switches out of the device list: LQ8 with KIV20 lists KIV20, LQ8 alone
  // lists LQ8.
  const lowestMembers = aps.totalCount ? aps.members : switches.members;
  // A single switch model, however many devices it has, lends its own picture; no model or several
  // models fall back to `default-LOQ`.
  const [firstSwitch, ...otherSwitches] = switches.members;
  const { onlineCount, offlineCount } = sumCounts(productTypeCountList ?? []);
  const topoType = topoTypeOf(layers);
  return {
    fromNimbo,
    isConnected: 'fetching',
    deviceList: [...lowestMembers, ...layerOf(layers, 'unknownLayer').members],
    masterList,
    mainDeviceSn,
    vuType: gateways.members[0]?.productType ?? '',
    isVuOffline: gateways.onlineCount === 0,
    isApAllOffline: aps.onlineCount === 0 && switches.onlineCount === 0,
    topoType,
    phase: topoType,
    switchInfo: {
      display: switches.totalCount > 0 && aps.totalCount > 0,
      onlineSwitch: switches.onlineCount,
      offlineSwitch: switches.offlineCount,
      totalSwitch: switches.totalCount,
      deviceImg: firstSwitch && !otherSwitches.length ? firstSwitch.deviceType : 'default-LOQ',
      deviceTypeName: I18n.t('domain.switch'),
    },
    onlineCount,
    offlineCount,
  };
};
