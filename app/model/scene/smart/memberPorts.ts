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
import { collectPortsOf } from '../config/readiness';
import { FREE_PORT, isManaged, portsOf, type ScenePort, type SceneSwitch } from '../config/SceneSwitch';
import { freePortVlan, isPortIn, type PortVlans, vlanAt, withPortIn, withVlan } from '../needs/gatewayPorts';
import { freePortSettingsFor, linkPortsFor, takenPortSettingsFor } from '../needs/switchPorts';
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

/** Ports to our devices keep their VLAN. */
const isLink = ({ uplink, hasLinkTolvarDev }: ScenePort) => !!uplink || !!hasLinkTolvarDev;

/**
 * Returns the ports of a switch that join the VLAN of a business or leave it, with their new settings. Those that stay
 * in it aren't written again, unless the user has just chosen them: they may have been changed at the switch itself,
 * which the cloud notices late.
 */
const changedPortsFor = (device: SceneSwitch, { mark, name, vlan, vlanBefore }: Member): SwitchPortConf[] =>
  portsOf(device).flatMap((port) => {
    if (isLink(port)) return [];
    const { portSelectStatus = FREE_PORT, description = '' } = port;
    const currentVlan = Number(port.vlan);
    if (portSelectStatus === mark) {
      const isMember = currentVlan === vlan;
      if (isMember && !port.isChosen) return [];
      return takenPortSettingsFor(device, port, { workName: (isMember && description) || name, vlan: `${vlan}` });
    }
    const wasMember = currentVlan !== 1 && [vlan, vlanBefore].includes(currentVlan);
    return portSelectStatus === FREE_PORT && wasMember ? freePortSettingsFor(device, port, description) : [];
  });

/** Returns the settings that a port has, in the form in which they are written. */
const settingsOf = (device: SceneSwitch, port: ScenePort): SwitchPortConf => {
  const settings = takenPortSettingsFor(device, port, {
    workName: port.description ?? '',
    vlan: `${Number(port.vlan) || 1}`,
  });
  const isTrunk = port.type === 'Trunk' || !isManaged(device);
  return {
    ...settings,
    ...(isTrunk
      ? ({ type: 'Trunk', vlanList: 'ALL' } satisfies Partial<SwitchPortConf>)
      : ({ type: 'Access' } satisfies Partial<SwitchPortConf>)),
  };
};

const findPort = (device: SceneSwitch, portNumber: number) => portsOf(device).find(({ port }) => port === portNumber);

/** Whether a port has this VLAN and carries all VLANs of the list. */
const isSetTo = (port: ScenePort | undefined, vlan: number, vlanList: ScenePort['vlanList']) =>
  !!port &&
  Number(port.vlan) === vlan &&
  vlansIn(vlanList).every((carriedVlan) => vlansIn(port.vlanList).includes(carriedVlan));

/** The new settings of ports of one switch, as the cloud takes them. */
type SwitchPorts = { sn: string; swPortConfReqs: SwitchPortConf[] };

/**
 * Returns the step that writes the VLANs of switch ports. It counts as done when the switches report them, and when
 * their ports to other devices carry `passedVlans`.
 */
const writePortsStep = (
  network: NetworkRecord,
  switchPorts: SwitchPorts[],
  passedVlans: { vlanId: number }[] = [],
): Step => ({
  run: () => atCloud(network, (groupId) => configSmartSceneMutiSwPortVlan(groupId, switchPorts)),
  isDone: async () => {
    const switches = await readLinkedSwitches(network);
    return switchPorts.every(({ sn, swPortConfReqs }) => {
      const device = switches.find(({ serialNumber }) => serialNumber === sn) ?? { serialNumber: sn };
      const areWritten = swPortConfReqs.every(({ port, vlan, vlanList }) =>
        isSetTo(findPort(device, port), vlan, vlanList),
      );
      return areWritten && !linkPortsFor(device, [], passedVlans).length;
    });
  },
});

/** A switch as it was before a change, and the new settings of its ports. */
type SwitchChange = { device: SceneSwitch; ports: SwitchPortConf[] };

/** Returns the former settings of a port, or undefined if it has them already or another user has moved it. */
const settingsToRestore = (
  oldDevice: SceneSwitch,
  currentDevice: SceneSwitch | undefined,
  { port, vlan }: SwitchPortConf,
): SwitchPortConf | undefined => {
  const oldPort = findPort(oldDevice, port);
  const currentPort = currentDevice && findPort(currentDevice, port);
  if (!oldPort || !currentPort) return undefined;
  // If its new VLAN was deleted meanwhile, the port is in the default one.
  const isMovedByOthers = ![vlan, 1].includes(Number(currentPort.vlan));
  const oldSettings = settingsOf(oldDevice, oldPort);
  return isMovedByOthers || isSetTo(currentPort, oldSettings.vlan, oldPort.vlanList) ? undefined : oldSettings;
};

/**
 * Returns the step that gives switch ports back the VLANs that they had before `changes`, unless another user has
 * changed a port since.
 */
const restorePortsStep = (network: NetworkRecord, changes: SwitchChange[]): Step => {
  const readPortsToRestore = async (): Promise<SwitchPorts[]> => {
    const switches = await readLinkedSwitches(network);
    const switchPorts = changes.map(({ device, ports }) => {
      const currentDevice = switches.find(({ serialNumber }) => serialNumber === device.serialNumber);
      const swPortConfReqs = ports.flatMap((port) => settingsToRestore(device, currentDevice, port) ?? []);
      return { sn: device.serialNumber, swPortConfReqs };
    });
    return switchPorts.filter(({ swPortConfReqs }) => swPortConfReqs.length);
  };
  return {
    run: async () => {
      const switchPorts = await readPortsToRestore();
      if (switchPorts.length) await writePortsStep(network, switchPorts).run();
    },
    isDone: async () => !(await readPortsToRestore()).length,
  };
};

/**
 * Returns the step that moves switch ports into or out of the VLAN of a Wi-Fi or wired network (`memberChanges`), and
 * that can be undone. The list is empty if nothing changes. `vlan`, `vlanBefore`: the number of this VLAN now and
 * before. `isCarried`: the switches' ports to other devices have to carry the VLAN, too.
 */
const changePortsSteps = (
  network: NetworkRecord,
  memberChanges: SwitchChange[],
  { vlan, vlanBefore }: Pick<Member, 'vlan' | 'vlanBefore'>,
  isCarried: boolean,
): Step[] => {
  const passedVlans = isCarried ? [{ vlanId: vlan }] : [];
  // The former VLAN may be deleted by now, so a port to another device that is still in it moves to the new one.
  const movedAlong = (link: SwitchPortConf) => (link.vlan === vlanBefore ? { ...link, vlan } : link);
  const changes = memberChanges
    .map(({ device, ports }) => {
      const links = linkPortsFor(device, ports, passedVlans).map(movedAlong);
      return { device, ports: [...ports, ...links] };
    })
    .filter(({ ports }) => ports.length);
  if (!changes.length) return [];
  const switchPorts = changes.map(({ device, ports }) => ({ sn: device.serialNumber, swPortConfReqs: ports }));
  return [{ ...writePortsStep(network, switchPorts, passedVlans), undo: restorePortsStep(network, changes) }];
};

/**
 * Returns the step that moves the new ports of a business into its VLAN and frees those that it gave up. Ports to other
 * devices then carry the VLAN, too. All others stay as they are.
 */
export const moveSwitchPortsSteps = (network: NetworkRecord, switches: SceneSwitch[], member: Member): Step[] => {
  const changes = switches.map((device) => ({ device, ports: changedPortsFor(device, member) }));
  const isOnSwitches = switches.some((device) =>
    portsOf(device).some((port) => port.portSelectStatus === member.mark && !isLink(port)),
  );
  return changePortsSteps(network, changes, member, isOnSwitches);
};

/**
 * Returns the step that adds a VLAN to a switch. If the network has a gateway, this isn't needed: its switches get
 * their VLANs together with their ports.
 */
const addVlanStep = (network: NetworkRecord, sn: string, vlan: number): Step => ({
  run: () => atCloud(network, () => addVlanRequest(sn, vlan)),
  isDone: async () => {
    const { data = [] } = await atCloud(network, () => getVlanList(sn));
    return data.some(({ vlanId }) => Number(vlanId) === vlan);
  },
});

/**
 * Returns the steps that make switches carry a VLAN to the access points behind them. They write only ports that don't
 * carry it yet. Before that, `collect` has the cloud read the ports of these switches anew: they may have been changed
 * at the switch itself.
 */
export const carryVlanSteps = async (
  network: NetworkRecord,
  member: Pick<Member, 'vlan' | 'vlanBefore'>,
  collect = collectPortsOf,
): Promise<Step[]> => {
  const shownSwitches = await readLinkedSwitches(network, true);
  const switchesToWrite = shownSwitches.filter((device) => linkPortsFor(device, [], [{ vlanId: member.vlan }]).length);
  const areCollected = switchesToWrite.length > 0 && (await collect(network, switchesToWrite));
  const switches = areCollected ? await readLinkedSwitches(network, true).catch(() => shownSwitches) : shownSwitches;
  const lacksVlan = ({ loqVlanList = [] }: SceneSwitch) =>
    loqVlanList.every(({ vlanId }) => Number(vlanId) !== member.vlan);
  const switchesWithoutVlan = gatewaySnOf(network) ? [] : switches.filter(lacksVlan);
  const changes = switches.map((device) => ({ device, ports: [] }));
  return [
    ...switchesWithoutVlan.map(({ serialNumber }) => addVlanStep(network, serialNumber, member.vlan)),
    ...changePortsSteps(network, changes, member, true),
  ];
};

/** Reads and writes which VLANs the gateway's LAN ports are in. */
const lanPortAccess = (network: NetworkRecord, sn: string, program: string) => ({
  read: () => readPortVlans(network, sn),
  write: (table: PortVlans) => {
    const rows = table.map((row) => ({ sn, ...row }));
    return atCloud(network, () => configSmartSceneVuPortVlan(sn, rows, program));
  },
});

/** Moves the LAN ports with the mark of a business into its VLAN, and frees those that it gave up. */
const withMemberPorts = (current: PortVlans, marks: number[], { mark, vlan, vlanBefore = vlan }: Member) => {
  let table = current;
  for (const [position, portMark] of marks.entries()) {
    const isMember = isPortIn(table, vlan, position);
    const wasMember = isMember || isPortIn(table, vlanBefore, position);
    if (portMark === mark && !isMember) table = withPortIn(withVlan(table, vlan), position, vlan);
    if (portMark === FREE_PORT && wasMember) table = withPortIn(table, position);
  }
  return table;
};

/**
 * Returns the step that moves LAN ports of the gateway into the VLAN of a wired network or of television (`member`),
 * and frees those that it gave up. The list is empty if nothing changes. `marks`: for each port the mark of the item
 * that has it after the user's choice, or -1. `program`: the key of the scene programme that makes the change.
 */
export const moveLanPortsSteps = async (
  network: NetworkRecord,
  marks: number[],
  member: Member,
  program: string,
): Promise<Step[]> => {
  const sn = gatewaySnOf(network);
  if (!sn || !marks.length) return [];
  const ports = lanPortAccess(network, sn, program);
  const before = await ports.read();
  const after = withMemberPorts(before, marks, member);
  const changedPositions = [...marks.keys()].filter((position) => vlanAt(after, position) !== vlanAt(before, position));
  if (!changedPositions.length) return [];

  /** Moves the changed ports back into their former VLANs, except those that another user has moved since. */
  const withPortsBack = (current: PortVlans) => {
    let table = current;
    for (const position of changedPositions) {
      const freeVlan = freePortVlan(table);
      const oldVlan = vlanAt(before, position) ?? freeVlan;
      const isMovedByOthers = ![vlanAt(after, position), freeVlan].includes(vlanAt(table, position));
      if (!isMovedByOthers) table = withPortIn(withVlan(table, oldVlan), position, oldVlan);
    }
    return table;
  };
  return [editStep(ports, (current) => withMemberPorts(current, marks, member), withPortsBack)];
};

/**
 * Returns all steps of a change in their order: those that set up the new VLAN (`enter`), those that write ports, and
 * those that delete the old VLAN (`leave`). Undo restores the ports last, because their former VLAN has to be there
 * again. `replaceVlanStep` deletes the old VLAN before it adds the new one. If the new one is refused, it adds the old
 * one again; then the ports are restored, too.
 */
export const withVlans = ({ enter, leave }: { enter: Step[]; leave: Step[] }, portSteps: Step[]): Step[] => {
  const portUndos = portSteps.flatMap(({ undo }) => undo ?? []);
  const restorePorts = async () => {
    for (const undo of portUndos.toReversed()) await writeAndVerify(undo.run, undo.isDone);
  };
  const orRestorePorts = (step: Step): Step => {
    // Of the steps in `enter`, only `replaceVlanStep` has `isBegun`.
    const deletesOldVlan = !!step.isBegun;
    const run = () =>
      step.run().catch(async (error) => {
        if (deletesOldVlan && error instanceof Refused) await restorePorts();
        throw error;
      });
    return { ...step, run };
  };
  return [
    // Undo runs backwards, so what comes first here is undone last.
    ...portUndos.map((undo) => ({ run: async () => {}, undo })),
    ...enter.map(orRestorePorts),
    ...portSteps.map(({ undo: _, ...step }) => step),
    ...leave,
  ];
};

/**
 * Returns the step that frees LAN ports of a VLAN, even if that is deleted already. Ports that are in
 * another VLAN by now stay there.
 */
export const freePortsSteps = (network: NetworkRecord, positions: number[], vlan: number, program: string): Step[] => {
  const sn = gatewaySnOf(network);
  if (!sn || !positions.length) return [];
  const withPortsFree = (current: PortVlans) => {
    let table = current;
    for (const position of positions) {
      const isInOtherVlan = !isPortIn(table, vlan, position) && vlanAt(table, position) !== undefined;
      if (!isInOtherVlan) table = withPortIn(table, position);
    }
    return table;
  };
  return [editStep(lanPortAccess(network, sn, program), withPortsFree)];
};
