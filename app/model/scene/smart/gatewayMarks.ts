import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import { demandList } from '#/services/cloud/cloudCall';
import { getSmartSceneVuPortVlan } from '#/services/cloud/smartScene';
import type { SelectedDevice } from '../config/SceneWorkConfig';
import { INNER_VLAN } from '../config/sceneDefaults';

// A LAN port of the gateway is untagged in exactly one VLAN: the inner one while no business has it.

export type PortVlans = { vlan: number; port: number[] }[];

const UNTAGGED = -1;

export const readPortVlans = async (network: NetworkRecord, sn: string): Promise<PortVlans> => {
  const reply = await inGroup(network, () => getSmartSceneVuPortVlan(sn));
  if (!reply.success) throw new Error(reply.msg);
  return demandList(reply.data).map(({ vlan, port }) => ({ vlan: Number(vlan), port: port.map(Number) }));
};

const marksOf = (table: PortVlans, vlan: number) => table.find((row) => row.vlan === vlan)?.port;

export const isIn = (table: PortVlans, vlan: number, place: number): boolean =>
  marksOf(table, vlan)?.[place] === UNTAGGED;

/** The gateway, with its ports that are in the VLAN. */
export const gatewayMarkedFor = (table: PortVlans, vlan: number, serialNumber: string): SelectedDevice => ({
  serialNumber,
  vuPorts: (marksOf(table, vlan) ?? []).map((mark) => (mark === UNTAGGED ? 1 : 0)),
});

const markIn = (vlan: number, own: number) => {
  if (vlan === own) return UNTAGGED;
  return vlan === 1 ? 0 : 1;
};

/** The table with one port in another VLAN. What the other ports carry stays. */
export const withPortIn = (table: PortVlans, place: number, own: number = INNER_VLAN): PortVlans =>
  table.map(({ vlan, port }) => ({ vlan, port: port.map((mark, i) => (i === place ? markIn(vlan, own) : mark)) }));

/** The table with a row for the VLAN, which every port passes on with its tag. */
export const withVlan = (table: PortVlans, vlan: number): PortVlans =>
  marksOf(table, vlan) ? table : [...table, { vlan, port: (table[0]?.port ?? []).map(() => markIn(vlan, 0)) }];
