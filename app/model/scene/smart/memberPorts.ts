import { Refused } from '#/core/changes/ensureSuccess';
import { editStep, type Step } from '#/core/changes/runSteps';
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
import { FREE_PORT, isManaged, portsOf, type ScenePort, type SceneSwitch } from '../config/SceneSwitch';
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

/** The business whose ports are written: its mark, its VLAN, and the VLAN that it had. */
export type Member = { mark: number; name: string; vlan: number; vlanBefore?: number };

const switchRows = (device: SceneSwitch, { mark, name, vlan, vlanBefore }: Member): SwitchPortConf[] =>
  portsOf(device).flatMap((port) => {
    // Ports to our devices keep their VLAN.
    if (port.uplink || port.hasLinkTolvarDev) return [];
    const { portSelectStatus: status = FREE_PORT, description = '' } = port;
    const current = Number(port.vlan);
    const workName = (current === vlan && description) || name;
    if (status === mark) return [takenPort(device, port, { workName, vlan: `${vlan}` })];
    const isLeft = status === FREE_PORT && current !== 1 && (current === vlan || current === vlanBefore);
    return isLeft ? [freePort(device, port, description)] : [];
  });

const asItIs = (device: SceneSwitch, port: ScenePort): SwitchPortConf => {
  const row = takenPort(device, port, { workName: port.description ?? '', vlan: `${Number(port.vlan) || 1}` });
  const isTrunk = port.type === 'Trunk' || !isManaged(device);
  return { ...row, ...(isTrunk ? { type: 'Trunk', vlanList: 'ALL' } : { type: 'Access' }) };
};

type Rows = { sn: string; swPortConfReqs: SwitchPortConf[] };

const carriedBy = ({ vlanList }: Pick<ScenePort, 'vlanList'>) => vlansIn(vlanList);

/** Writes ports of switches. `passed`: the VLANs that ports to other devices have to carry afterwards. */
const putting = (network: NetworkRecord, rows: Rows[], passed: { vlanId: number }[] = []): Step => ({
  run: () => atCloud(network, (groupId) => configSmartSceneMutiSwPortVlan(groupId, rows)),
  isDone: async () => {
    const switches = await readLinkedSwitches(network);
    return rows.every(({ sn, swPortConfReqs }) => {
      const one = switches.find(({ serialNumber }) => serialNumber === sn) ?? { serialNumber: sn };
      const isPut = (row: SwitchPortConf) => {
        const currentPort = portsOf(one).find(({ port }) => port === row.port);
        const isIn = Number(currentPort?.vlan) === row.vlan;
        return !!currentPort && isIn && carriedBy(row).every((vlan) => carriedBy(currentPort).includes(vlan));
      };
      return swPortConfReqs.every(isPut) && !linkRows(one, [], passed).length;
    });
  },
});

/**
 * Gives ports back the VLANs that they had before `changed`. Ports whose new VLAN was deleted meanwhile are in the default one.
 * Ports in any other VLAN stay there: another user has moved them.
 */
const restoring = (network: NetworkRecord, changed: { device: SceneSwitch; rows: SwitchPortConf[] }[]): Step => {
  const readLeft = async (): Promise<Rows[]> => {
    const switches = await readLinkedSwitches(network);
    const all = changed.map(({ device, rows }) => {
      const currentPanel = switches.find(({ serialNumber }) => serialNumber === device.serialNumber);
      const find = (position: number, where = device) => portsOf(where).find(({ port }) => port === position);
      const left = rows.flatMap(({ port, vlan }) => {
        const [oldPort, currentPort] = [find(port), currentPanel && find(port, currentPanel)];
        if (!oldPort || !currentPort || ![vlan, 1].includes(Number(currentPort.vlan))) return [];
        const former = asItIs(device, oldPort);
        const isBack =
          former.vlan === Number(currentPort.vlan) &&
          carriedBy(oldPort).every((id) => carriedBy(currentPort).includes(id));
        return isBack ? [] : [former];
      });
      return { sn: device.serialNumber, swPortConfReqs: left };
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

type Change = { device: SceneSwitch; ports: SwitchPortConf[] };

/** Returns the step that writes ports of switches. `isCarried`: ports to other devices then carry the VLAN, too. */
const changeSteps = (
  network: NetworkRecord,
  changes: Change[],
  { vlan, vlanBefore }: Pick<Member, 'vlan' | 'vlanBefore'>,
  isCarried: boolean,
): Step[] => {
  // The former VLAN may be deleted by now, so our devices in it move along.
  const moved = (row: SwitchPortConf) => (row.vlan === vlanBefore ? { ...row, vlan } : row);
  const passed = isCarried ? [{ vlanId: vlan }] : [];
  const changed = changes
    .map(({ device, ports }) => ({ device, rows: [...ports, ...linkRows(device, ports, passed).map(moved)] }))
    .filter(({ rows }) => rows.length);
  if (!changed.length) return [];
  const wanted = changed.map(({ device, rows }) => ({ sn: device.serialNumber, swPortConfReqs: rows }));
  return [{ ...putting(network, wanted, passed), undo: restoring(network, changed) }];
};

/**
 * Returns the step that moves the new ports of a business into its VLAN and frees those that it gave up. Ports to other devices
 * then carry the VLAN, too. All others stay as they are.
 */
export const switchPortSteps = (network: NetworkRecord, switches: SceneSwitch[], member: Member): Step[] => {
  const changes = switches.map((device) => ({ device, ports: switchRows(device, member) }));
  const isOnSwitches = changes.some(({ ports }) => ports.some(({ vlan }) => vlan === member.vlan));
  return changeSteps(network, changes, member, isOnSwitches);
};

/**
 * Adds a VLAN to a switch. If the network has a gateway, this isn't needed: its switches get their VLANs
 * together with their ports.
 */
const addingVlan = (network: NetworkRecord, sn: string, vlan: number): Step => ({
  run: () => atCloud(network, () => addVlanRequest(sn, vlan)),
  isDone: async () => {
    const { data = [] } = await atCloud(network, () => getVlanList(sn));
    return data.some(({ vlanId }) => Number(vlanId) === vlan);
  },
});

/** Returns the steps that make switches pass a VLAN on to access points behind them. */
export const passingOn = async (
  network: NetworkRecord,
  member: Pick<Member, 'vlan' | 'vlanBefore'>,
): Promise<Step[]> => {
  const switches = await readLinkedSwitches(network, true);
  const isUnknown = ({ loqVlanList = [] }: SceneSwitch) =>
    loqVlanList.every(({ vlanId }) => Number(vlanId) !== member.vlan);
  const without = gatewaySnOf(network) ? [] : switches.filter(isUnknown);
  const changes = switches.map((panel) => ({ device: panel, ports: [] }));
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

/** Returns the step that moves the new LAN ports of a business into its VLAN and frees those that it gave up. */
export const gatewayPortSteps = async (
  network: NetworkRecord,
  marks: number[],
  { mark, vlan, vlanBefore = vlan }: Member,
  program: string,
): Promise<Step[]> => {
  const sn = gatewaySnOf(network);
  if (!sn || !marks.length) return [];
  const edit = (current: PortVlans) => {
    let table = current;
    for (const [position, status] of marks.entries()) {
      const isMember = isIn(table, vlan, position);
      if (status === mark && !isMember) table = withPortIn(withVlan(table, vlan), position, vlan);
      if (status === FREE_PORT && (isMember || isIn(table, vlanBefore, position))) table = withPortIn(table, position);
    }
    return table;
  };
  const ports = portTable(network, sn, program);
  const before = await ports.read();
  const after = edit(before);
  const changed = marks.flatMap((_, position) =>
    vlanAt(after, position) === vlanAt(before, position) ? [] : [position],
  );
  const undo = (current: PortVlans) =>
    changed.reduce((table, position) => {
      const oldVlan = vlanAt(before, position) ?? freePortVlan(table);
      const isLeft = [vlanAt(after, position), freePortVlan(table)].includes(vlanAt(table, position));
      return isLeft ? withPortIn(withVlan(table, oldVlan), position, oldVlan) : table;
    }, current);
  return changed.length ? [editStep(ports, edit, undo)] : [];
};

/**
 * Joins the steps for the VLANs of a business and for its `ports`. Undo restores the ports last, because their former VLAN has to
 * be there again. They are also restored if a new VLAN is refused after the former one was deleted for it and added again.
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

/**
 * Returns the step that frees the ports of a VLAN, even if that is deleted already. Ports that are in
 * another VLAN by now stay there.
 */
export const freeingPorts = (network: NetworkRecord, places: number[], vlan: number, program: string): Step[] => {
  const sn = gatewaySnOf(network);
  if (!sn || !places.length) return [];
  const edit = (table: PortVlans) => {
    const isNobodys = (position: number) =>
      isIn(table, vlan, position) || !table.some((row) => row.vlan !== vlan && isIn(table, row.vlan, position));
    return places.filter(isNobodys).reduce((rows, position) => withPortIn(rows, position), table);
  };
  return [editStep(portTable(network, sn, program), edit)];
};
