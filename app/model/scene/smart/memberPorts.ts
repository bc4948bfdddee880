import { Refused } from '#/core/changes/ensureSuccess';
import { editing, type Step } from '#/core/changes/runSteps';
import { writeAndVerify } from '#/core/changes/writeAndVerify';
import { atCloud } from '#/model/cloud/atCloud';
import { gatewaySnOf } from '#/model/devices/gatewaySnOf';
import type { NetworkRecord } from '#/model/store/NetworkRecord';
import {
  configSmartSceneMutiSwPortVlan,
  configSmartSceneVuPortVlan,
  type SwitchPortConf,
} from '#/services/cloud/smartScenePorts';
import { addVlanRequest, getVlanList } from '#/services/switch/cloud/vlans';
import { vlansIn } from '#/services/switch/vlanText';
import { FREE, isManaged, portsOf, type ScenePort, type SceneSwitch } from '../config/SceneSwitch';
import { freePortVlan, isIn, type PortVlans, vlanAt, withPortIn, withVlan } from '../needs/gatewayPorts';
import { freePort, linkRows, takenPort } from '../needs/switchPorts';
import { readPortVlans } from './gatewayMarks';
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

const switchRows = (one: SceneSwitch, { mark, name, vlan, vlanBefore }: Member): SwitchPortConf[] =>
  portsOf(one).flatMap((port) => {
    // What leads to a device of ours keeps its own VLAN.
    if (port.uplink || port.hasLinkTolvarDev) return [];
    const { portSelectStatus: status = FREE, description = '' } = port;
    const present = Number(port.vlan);
    const workName = (present === vlan && description) || name;
    if (status === mark) return [takenPort(one, port, { workName, vlan: `${vlan}` })];
    const isLeft = status === FREE && present !== 1 && (present === vlan || present === vlanBefore);
    return isLeft ? [freePort(one, port, description)] : [];
  });

const asItIs = (one: SceneSwitch, port: ScenePort): SwitchPortConf => {
  const row = takenPort(one, port, { workName: port.description ?? '', vlan: `${Number(port.vlan) || 1}` });
  const isTrunk = port.type === 'Trunk' || !isManaged(one);
  return { ...row, ...(isTrunk ? { type: 'Trunk', vlanList: 'ALL' } : { type: 'Access' }) };
};

type Rows = { sn: string; swPortConfReqs: SwitchPortConf[] };

const carriedBy = ({ vlanList }: Pick<ScenePort, 'vlanList'>) => vlansIn(vlanList);

/** `passed`: the VLANs that the way to other devices is to carry. */
const putting = (network: NetworkRecord, rows: Rows[], passed: { vlanId: number }[] = []): Step => ({
  run: () => atCloud(network, (groupId) => configSmartSceneMutiSwPortVlan(groupId, rows)),
  isDone: async () => {
    const switches = await readLinkedSwitches(network);
    return rows.every(({ sn, swPortConfReqs }) => {
      const one = switches.find(({ serialNumber }) => serialNumber === sn) ?? { serialNumber: sn };
      const isPut = (row: SwitchPortConf) => {
        const now = portsOf(one).find(({ port }) => port === row.port);
        const isIn = Number(now?.vlan) === row.vlan;
        return !!now && isIn && carriedBy(row).every((vlan) => carriedBy(now).includes(vlan));
      };
      return swPortConfReqs.every(isPut) && !linkRows(one, [], passed).length;
    });
  },
});

/**
 * Gives ports the VLANs back that they had before `changed`. One whose VLAN has gone meanwhile is in the default one; one that is
 * in another stays: somebody else has it.
 */
const restoring = (network: NetworkRecord, changed: { one: SceneSwitch; rows: SwitchPortConf[] }[]): Step => {
  const readLeft = async (): Promise<Rows[]> => {
    const switches = await readLinkedSwitches(network);
    const all = changed.map(({ one, rows }) => {
      const present = switches.find(({ serialNumber }) => serialNumber === one.serialNumber);
      const find = (place: number, where = one) => portsOf(where).find(({ port }) => port === place);
      const left = rows.flatMap(({ port, vlan }) => {
        const [was, now] = [find(port), present && find(port, present)];
        if (!was || !now || ![vlan, 1].includes(Number(now.vlan))) return [];
        const former = asItIs(one, was);
        const isBack = former.vlan === Number(now.vlan) && carriedBy(was).every((id) => carriedBy(now).includes(id));
        return isBack ? [] : [former];
      });
      return { sn: one.serialNumber, swPortConfReqs: left };
    });
    return all.filter(({ swPortConfReqs }) => swPortConfReqs.length);
  };
  return {
    run: async () => {
      const left = await readLeft();
      if (left.length) await putting(network, left).run();
    },
    isDone: async () => !(await readLeft()).length,
  };
};

type Change = { one: SceneSwitch; ports: SwitchPortConf[] };

/** What writes ports of switches, and lets what leads to other devices carry the VLAN where `isCarried`. */
const changeSteps = (
  network: NetworkRecord,
  changes: Change[],
  { vlan, vlanBefore }: Pick<Member, 'vlan' | 'vlanBefore'>,
  isCarried: boolean,
): Step[] => {
  // The VLAN before may be gone by now: a device of ours that was in it comes along.
  const moved = (row: SwitchPortConf) => (row.vlan === vlanBefore ? { ...row, vlan } : row);
  const passed = isCarried ? [{ vlanId: vlan }] : [];
  const changed = changes
    .map(({ one, ports }) => ({ one, rows: [...ports, ...linkRows(one, ports, passed).map(moved)] }))
    .filter(({ rows }) => rows.length);
  if (!changed.length) return [];
  const wanted = changed.map(({ one, rows }) => ({ sn: one.serialNumber, swPortConfReqs: rows }));
  return [{ ...putting(network, wanted, passed), undo: restoring(network, changed) }];
};

/**
 * What puts the ports that a business has got into its VLAN, and those that it gave up back. The way to them carries the VLAN,
 * too; no other port loses anything.
 */
export const switchPortSteps = (network: NetworkRecord, switches: SceneSwitch[], member: Member): Step[] => {
  const changes = switches.map((one) => ({ one, ports: switchRows(one, member) }));
  const isOnSwitches = changes.some(({ ports }) => ports.some(({ vlan }) => vlan === member.vlan));
  return changeSteps(network, changes, member, isOnSwitches);
};

/** With its ports a switch gets the VLANs of the gateway. Where that is somebody else's, the cloud knows of none. */
const addingVlan = (network: NetworkRecord, sn: string, vlan: number): Step => ({
  run: () => atCloud(network, () => addVlanRequest(sn, vlan)),
  isDone: async () => {
    const { data = [] } = await atCloud(network, () => getVlanList(sn));
    return data.some(({ vlanId }) => Number(vlanId) === vlan);
  },
});

/** What lets the switches pass a VLAN on to what lies behind them: access points, of which no port is its own. */
export const passingOn = async (
  network: NetworkRecord,
  member: Pick<Member, 'vlan' | 'vlanBefore'>,
): Promise<Step[]> => {
  const switches = await readLinkedSwitches(network, true);
  const isUnknown = ({ loqVlanList = [] }: SceneSwitch) =>
    loqVlanList.every(({ vlanId }) => Number(vlanId) !== member.vlan);
  const without = gatewaySnOf(network) ? [] : switches.filter(isUnknown);
  const changes = switches.map((one) => ({ one, ports: [] }));
  return [
    ...without.map(({ serialNumber }) => addingVlan(network, serialNumber, member.vlan)),
    ...changeSteps(network, changes, member, true),
  ];
};

const portTable = (network: NetworkRecord, sn: string, program: string) => ({
  read: () => readPortVlans(network, sn),
  write: (table: PortVlans) => {
    const rows = table.map((row) => ({ sn, ...row }));
    return atCloud(network, () => configSmartSceneVuPortVlan(sn, rows, program));
  },
});

/** The same for the gateway's LAN ports. */
export const gatewayPortSteps = async (
  network: NetworkRecord,
  marks: number[],
  { mark, vlan, vlanBefore = vlan }: Member,
  program: string,
): Promise<Step[]> => {
  const sn = gatewaySnOf(network);
  if (!sn || !marks.length) return [];
  const edit = (now: PortVlans) => {
    let table = now;
    for (const [place, status] of marks.entries()) {
      const isMember = isIn(table, vlan, place);
      if (status === mark && !isMember) table = withPortIn(withVlan(table, vlan), place, vlan);
      if (status === FREE && (isMember || isIn(table, vlanBefore, place))) table = withPortIn(table, place);
    }
    return table;
  };
  const ports = portTable(network, sn, program);
  const before = await ports.read();
  const after = edit(before);
  const changed = marks.flatMap((_, place) => (vlanAt(after, place) === vlanAt(before, place) ? [] : [place]));
  const undo = (now: PortVlans) =>
    changed.reduce((table, place) => {
      const own = vlanAt(before, place) ?? freePortVlan(table);
      const isLeft = [vlanAt(after, place), freePortVlan(table)].includes(vlanAt(table, place));
      return isLeft ? withPortIn(withVlan(table, own), place, own) : table;
    }, now);
  return changed.length ? [editing(ports, edit, undo)] : [];
};

/**
 * The steps of a business, its `ports` among those of its VLANs. Taken back, the ports come last: by then the VLAN is there again
 * that they had. They leave it also where it went and came back since the new one was refused.
 */
export const withVlans = ({ enter, leave }: { enter: Step[]; leave: Step[] }, ports: Step[]): Step[] => {
  const undos = ports.flatMap(({ undo }) => undo ?? []).reverse();
  const entering = ({ run, ...step }: Step): Step => ({
    ...step,
    run: () =>
      run().catch(async (error) => {
        if (step.isBegun && error instanceof Refused)
          for (const undo of undos) await writeAndVerify(undo.run, undo.isDone);
        throw error;
      }),
  });
  return [
    ...undos.toReversed().map((undo) => ({ run: async () => {}, undo })),
    ...enter.map(entering),
    ...ports.map(({ undo: _, ...step }) => step),
    ...leave,
  ];
};

/** What gives the ports of a VLAN back, also when that is gone already. Those that somebody else has by now stay. */
export const freeingPorts = (network: NetworkRecord, places: number[], vlan: number, program: string): Step[] => {
  const sn = gatewaySnOf(network);
  if (!sn || !places.length) return [];
  const edit = (table: PortVlans) => {
    const isNobodys = (place: number) =>
      isIn(table, vlan, place) || !table.some((row) => row.vlan !== vlan && isIn(table, row.vlan, place));
    return places.filter(isNobodys).reduce((rows, place) => withPortIn(rows, place), table);
  };
  return [editing(portTable(network, sn, program), edit)];
};
