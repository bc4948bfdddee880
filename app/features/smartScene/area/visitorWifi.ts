import type { Routes } from '#/core/navigation';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { GUEST_WLAN_ID, withOwnRange } from '#/model/scene/config/initNewItem';
import { recordOf } from '#/model/scene/smart/vlanRecords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { newBusiness } from './openBusiness';
import { inUse, readSurroundings } from './readPlan';

/** Returns the parameters for the editor of the visitors' Wi-Fi, or undefined if the network can't have one. */
export const visitorWifi = async (
  network: NetworkRecord,
): Promise<Omit<Routes['SmartSceneWirelessConfig'], 'network'> | undefined> => {
  const gateway = gatewaySnOf(network);
  if (!gateway) return undefined;
  const around = await readSurroundings(network);
  const { wirelessList, lineNetList, vlans, wanVlanList, canSetDhcpPostion } = around;
  const currentBusiness = wirelessList.find(({ wireCfg }) => wireCfg.wlanId === GUEST_WLAN_ID);
  if (!currentBusiness) return undefined;
  const proposedWifi = newBusiness(network, around, 'wireless');
  // Another network may use its usual VLAN.
  const { vlan, ipRange } =
    !currentBusiness.isOpen && recordOf(vlans, currentBusiness.vlan)
      ? proposedWifi
      : withOwnRange(currentBusiness, around);
  const fresh = { dhcpPosition: 'GW' as const, dhcpPoolSn: gateway };
  return {
    isEdit: currentBusiness.isOpen,
    initState: {
      ...currentBusiness,
      ...(!currentBusiness.isOpen && fresh),
      ...{ vlan, ipRange, enable: true, isOpen: true },
      flowCfg: { ...currentBusiness.flowCfg, enable: true },
    },
    allItemList: inUse([...wirelessList, ...lineNetList]),
    networkVlanDhcpList: vlans,
    wanVlanList,
    canSetDhcpPostion,
    canSetVlan1: false,
    startTime: Date.now(),
  };
};
