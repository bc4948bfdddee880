import type { PortMarks } from '#/features/sceneConfig';
import type { DeviceRecord } from '#/model/devices/DeviceRecord';
import { lanNumbers } from '#/model/scene/config/lanNumbers';
import type { SceneApplicationItem, SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import { demandDone } from '#/model/scene/smart/asking';
import { type GatewaySituation, initSmartSceneGwInfo } from '#/model/scene/smart/initSmartSceneGwInfo';
import { initSmartSceneSwList } from '#/model/scene/smart/switchPanels';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { callInTenant } from '#/services/cloud/tenants';
import { getVirtualDevList, type VirtualDevice } from '#/services/cloud/topology';

/** The ports of a network, and which business has them. */
export type PortSituation = PortMarks & {
  gateWayInfo?: DeviceRecord;
  /** 1 for each LAN port with a managed device. */
  vuLinkTlDevPorts: number[];
};

export const situationOf = (gateway: GatewaySituation, loqDevList: PortMarks['loqDevList'] = []): PortSituation => ({
  loqDevList,
  vuPortSelected: gateway.vuPortSelected ?? [],
  lanPortIdList: lanNumbers(gateway.gwPortStatusList),
  gateWayInfo: gateway.gateWayInfo,
  vuLinkTlDevPorts: gateway.vuLinkTlDevPorts ?? [],
});

/**
 * Reads the ports for a wired network's form. `virtualDevList` is undefined if the cloud doesn't tell the unmanaged
 * devices.
 */
export const readMemberPorts = async (
  network: NetworkRecord,
  allBusinesses: SceneBusinessItem[],
  applications: SceneApplicationItem[] = [],
): Promise<PortSituation & { virtualDevList?: VirtualDevice[] }> => {
  const wiredNetworks = allBusinesses.filter(({ workType }) => workType === 'lineNet');
  const [switches, gateway, unmanagedDevices] = await Promise.all([
    initSmartSceneSwList(network, true, wiredNetworks),
    initSmartSceneGwInfo(network, wiredNetworks, applications, true),
    callInTenant(network, () => getVirtualDevList(network.nimboGroupId)),
  ]);
  const { loqDevList } = demandDone(switches);
  const virtualDevList = unmanagedDevices.success ? (unmanagedDevices.nodeList ?? []) : undefined;
  return { ...situationOf(demandDone(gateway), loqDevList), virtualDevList };
};
