import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import { inGroup } from '#/model/settings/inGroup';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  configSmartSceneMutiSwPortVlan,
  configSmartSceneVuPortVlan,
  type SwitchPortConf,
} from '#/services/cloud/smartScenePorts';
import { linkRows } from '../config/pushRows';
import { FREE, isManaged, portsOf, type ScenePort, type SceneSwitch } from '../config/SceneSwitch';
import { INNER_VLAN } from '../config/sceneDefaults';
import { Refused, write } from './asking';
import { isIn, type PortVlans, readPortVlans, withPortIn, withVlan } from './gatewayMarks';
import { readLinkedSwitches } from './switchPanels';

/** The ports as an editor leaves them: on each the mark of the item that has it, or -1. */
export type PortSituation = {
  loqDevList?: SceneSwitch[];
  vuPortSelected?: number[];
  lanPortIdList?: number[];
  virtualDevList?: object[];
};

/** Whose ports are written: its mark, its VLAN, and the VLAN that it had. */
export type Member = { mark: number; name: string; vlan: number; vlanBefore?: number };

/** Access ports are for managed switches; on the others every port carries all VLANs. */
const confOf = (one: SceneSwitch, port: ScenePort, vlan: number, description: string): SwitchPortConf => ({
  port: port.port,
  alias: port.alias,
  description,
  type: isManaged(one) ? 'Access' : 'Trunk',
  vlan,
  vlanList: isManaged(one) ? `${vlan}` : 'ALL',
});

const switchRows = (one: SceneSwitch, { mark, name, vlan, vlanBefore }: Member): SwitchPortConf[] =>
  portsOf(one).flatMap((port) => {
    // What leads to a device of ours keeps its own VLAN.
    if (port.uplink || port.hasLinkTolvarDev) return [];
    const { portSelectStatus: status = FREE, description = '' } = port;
    const present = Number(port.vlan);
    if (status === mark) return [confOf(one, port, vlan, present === vlan ? description || name : name)];
    const isLeft = status === FREE && present !== 1 && (present === vlan || present === vlanBefore);
    return isLeft ? [confOf(one, port, 1, description)] : [];
  });

type Change = { one: SceneSwitch; ports: SwitchPortConf[] };

/** Writes ports of switches, and lets what leads to other devices carry the VLAN where `isCarried`. */
const writeChanges = async (
  network: NetworkRecord,
  changes: Change[],
  { vlan, vlanBefore }: Pick<Member, 'vlan' | 'vlanBefore'>,
  isCarried: boolean,
): Promise<void> => {
  // The VLAN before may be gone by now: a device of ours that was in it comes along.
  const moved = (row: SwitchPortConf) => (row.vlan === vlanBefore ? { ...row, vlan } : row);
  const rows = changes
    .map(({ one, ports }) => ({
      sn: one.serialNumber,
      swPortConfReqs: [...ports, ...linkRows(one, ports, isCarried ? [{ vlanId: vlan }] : []).map(moved)],
    }))
    .filter(({ swPortConfReqs }) => swPortConfReqs.length);
  if (rows.length) await write(network, (groupId) => configSmartSceneMutiSwPortVlan(groupId, rows));
};

/**
 * Puts the ports that a business has got into its VLAN, and those that it gave up back. The way to them carries the VLAN, too;
 * no other port loses anything.
 */
export const writeSwitchPorts = (network: NetworkRecord, switches: SceneSwitch[], member: Member): Promise<void> => {
  const changes = switches.map((one) => ({ one, ports: switchRows(one, member) }));
  const isOnSwitches = changes.some(({ ports }) => ports.some(({ vlan }) => vlan === member.vlan));
  return writeChanges(network, changes, member, isOnSwitches);
};

/** Lets the switches pass a VLAN on to what lies behind them: access points, of which no port is its own. */
export const passOnSwitches = async (
  network: NetworkRecord,
  member: Pick<Member, 'vlan' | 'vlanBefore'>,
): Promise<void> => {
  const switches = await readLinkedSwitches(network, true);
  const changes = switches.map((one) => ({ one, ports: [] }));
  await writeChanges(network, changes, member, true);
};

const saveTable = async (network: NetworkRecord, sn: string, table: PortVlans, program: string) => {
  const rows = table.map((row) => ({ sn, ...row }));
  const reply = await inGroup(network, () => configSmartSceneVuPortVlan(sn, rows, program));
  if (!reply.success) throw new Refused(reply.msg, reply.code);
};

/** The same for the gateway's LAN ports, whose table is written whole: it is read afresh. */
export const writeGatewayPorts = async (
  network: NetworkRecord,
  marks: number[],
  { mark, vlan, vlanBefore = vlan }: Member,
  program: string,
): Promise<void> => {
  const sn = gatewaySnOf(network);
  if (!sn || !marks.length) return;
  const before = await readPortVlans(network, sn);
  let table = before;
  for (const [place, status] of marks.entries()) {
    const isMember = isIn(table, vlan, place);
    if (status === mark && !isMember) table = withPortIn(withVlan(table, vlan), place, vlan);
    if (status === FREE && (isMember || isIn(table, vlanBefore, place))) table = withPortIn(table, place);
  }
  if (table !== before) await saveTable(network, sn, table, program);
};

/** Gives the ports of a VLAN back, also when that is gone already. Those that somebody else has by now stay. */
export const freeGatewayPorts = async (
  network: NetworkRecord,
  places: number[],
  vlan: number,
  program: string,
): Promise<void> => {
  const sn = gatewaySnOf(network);
  if (!sn || !places.length) return;
  const table = await readPortVlans(network, sn);
  const isNobodys = (place: number) =>
    isIn(table, vlan, place) || !table.some((row) => row.vlan !== vlan && isIn(table, row.vlan, place));
  const left = places.filter(isNobodys);
  const free = left.reduce((rows, place) => withPortIn(rows, place, INNER_VLAN), table);
  if (left.length) await saveTable(network, sn, free, program);
};
