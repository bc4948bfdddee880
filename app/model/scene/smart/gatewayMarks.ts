import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { getSmartSceneVuPortVlan } from '#/services/cloud/smartScene';
import type { SelectedDevice } from '../config/SceneWorkConfig';
import { isPortIn, marksOf, type PortVlans } from '../needs/gatewayPorts';

export const readPortVlans = async (network: NetworkRecord, sn: string): Promise<PortVlans> => {
  const reply = await inGroup(network, () => getSmartSceneVuPortVlan(sn));
  if (!reply.success) throw new Error(reply.msg);
  return demandList(reply.data).map(({ vlan, port }) => ({ vlan: Number(vlan), port: port.map(Number) }));
};

/** The gateway, with its ports that are in the VLAN. */
export const markedGatewayFor = (table: PortVlans, vlan: number, serialNumber: string): SelectedDevice => ({
  serialNumber,
  vuPorts: (marksOf(table, vlan) ?? []).map((_, position) => Number(isPortIn(table, vlan, position))),
});
