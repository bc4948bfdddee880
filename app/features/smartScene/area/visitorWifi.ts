import type { Routes } from '#/core/navigation';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { GUEST_WLAN_ID, withOwnRange } from '#/model/scene/config/initNewItem';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { recordOf } from '#/model/scene/smart/vlanRecords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { newBusiness } from './openBusiness';
import { inUse, readSurroundings } from './readPlan';

/**
 * Reads the guests' Wi-Fi, and returns the parameters that open its editor. If it is off, proposes a free VLAN and
 * addresses. Returns undefined if the network can't have such a Wi-Fi.
 */
export const visitorWifi = async (
  network: NetworkRecord,
): Promise<Omit<Routes['SmartSceneWirelessConfig'], 'network'> | undefined> => {
  const gatewaySn = gatewaySnOf(network);
  if (!gatewaySn) return undefined;
  const surroundings = await readSurroundings(network);
  const { wirelessList, lineNetList, vlans, wanVlanList, canSetDhcpPostion } = surroundings;
  const wifi = wirelessList.find(({ wireCfg }) => wireCfg.wlanId === GUEST_WLAN_ID);
  if (!wifi) return undefined;
  // While the Wi-Fi is off, another network may use its usual VLAN.
  const isVlanTaken = !wifi.isOpen && !!recordOf(vlans, wifi.vlan);
  const { vlan, ipRange } = isVlanTaken
    ? newBusiness(network, surroundings, 'wireless')
    : withOwnRange(wifi, surroundings);
  const addressServer: Partial<SceneBusinessItem> = wifi.isOpen ? {} : { dhcpPosition: 'GW', dhcpPoolSn: gatewaySn };
  return {
    isEdit: wifi.isOpen,
    initState: {
      ...wifi,
      ...addressServer,
      vlan,
      ipRange,
      enable: true,
      isOpen: true,
      flowCfg: { ...wifi.flowCfg, enable: true },
    },
    allItemList: inUse([...wirelessList, ...lineNetList]),
    networkVlanDhcpList: vlans,
    wanVlanList,
    canSetDhcpPostion,
    canSetVlan1: false,
    startTime: Date.now(),
  };
};
