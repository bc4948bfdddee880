import { editStep, type Step } from '#/core/changes/runSteps';
import { getDeviceName } from '#/core/helpers/deviceInfo';
import { I18n } from '#/core/text/I18n';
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
import { FREE_PORT, isManaged, portMarkOf, portsOf, type ScenePort, type SceneSwitch } from '../config/SceneSwitch';
import type { SceneBusinessItem } from '../config/SceneWorkConfig';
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

export const memberOf = (
  { keyId, vlan }: Pick<SceneBusinessItem, 'keyId' | 'vlan'>,
  name: string,
  vlanBefore?: string,
): Member => ({
  mark: portMarkOf({ keyId }),
  name,
  vlan: Number(vlan),
  vlanBefore: vlanBefore ? Number(vlanBefore) : undefined,
});

/** A VLAN that switches pass on to access points. None of their other ports are in it. */
type PassedVlan = Pick<Member, 'vlan' | 'vlanBefore'>;

/** Ports to our devices keep their VLAN. */
const isLink = ({ uplink, hasLinkTolvarDev }: ScenePort) => !!uplink || !!hasLinkTolvarDev;

/**
 * Returns the ports of a switch that join the VLAN of a business or leave it, with their new settings. Those that stay
 * in it aren't written again, unless the user has just chosen them: they may have been changed at the switch itself,
 * which the cloud notices late.
 */
const memberPortsFor = (device: SceneSwitch, { mark, name, vlan, vlanBefore }: Member): SwitchPortConf[] =>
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

/** A switch as it is before a change, and the new settings of its ports. */
type SwitchChange = { device: SceneSwitch; ports: SwitchPortConf[] };

/**
 * Returns which ports of which switches a change writes: those that the business gets or gives up, and those to other
 * devices that don't carry its VLAN yet. This decides which switches are collected first, and what is sent.
 */
const changesFor = (switches: SceneSwitch[], member: Member | PassedVlan): SwitchChange[] => {
  const { vlan, vlanBefore } = member;
  const isCarried =
    !('mark' in member) ||
    switches.some((device) => portsOf(device).some((port) => port.portSelectStatus === member.mark && !isLink(port)));
  // The former VLAN may be deleted by now, so a port to another device that is still in it moves to the new one.
  const movedAlong = (link: SwitchPortConf) => (link.vlan === vlanBefore ? { ...link, vlan } : link);
  const changes = switches.map((device) => {
    const ports = 'mark' in member ? memberPortsFor(device, member) : [];
    const links = linkPortsFor(device, ports, isCarried ? [{ vlanId: vlan }] : []).map(movedAlong);
    return { device, ports: [...ports, ...links] };
  });
  return changes.filter(({ ports }) => ports.length);
};

/**
 * Reads the switches for a change of their ports, with `read`, which also marks the ports. The cloud first collects the
 * ports of exactly those switches that will be written: they may have been changed at the switch itself.
 */
export const readCollected = async <S extends SceneSwitch>(
  network: NetworkRecord,
  member: Member | PassedVlan,
  read: () => Promise<S[]>,
): Promise<S[]> => {
  const switches = await read();
  const changedSwitches = changesFor(switches, member).map(({ device }) => device);
  const areAnyNew = changedSwitches.length > 0 && (await collectPortsOf(network, changedSwitches));
  return areAnyNew ? read() : switches;
};

/** Throws unless the switch is among those that are online. */
export const demandOnline = (device: SceneSwitch, onlineSwitches: SceneSwitch[]): void => {
  if (onlineSwitches.some(({ serialNumber }) => serialNumber === device.serialNumber)) return;
  throw new Error(I18n.t('home.oneAway', { name: getDeviceName(device) }));
};

/** Throws if another user has taken a port: it is neither free nor in the business, nor in `formerVlan`. */
export const demandUntaken = (
  { order, vlan }: ScenePort,
  { vlan: newVlan, vlanBefore }: Member,
  formerVlan: number | undefined,
): void => {
  if ([1, newVlan, vlanBefore, formerVlan].includes(Number(vlan))) return;
  throw new Error(I18n.t('NetSceneSmart.portTaken', { port: order, vlan }));
};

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

const writePorts = (network: NetworkRecord, changes: SwitchChange[]) => {
  const switchPorts = changes.map(({ device, ports }) => ({ sn: device.serialNumber, swPortConfReqs: ports }));
  return atCloud(network, (groupId) => configSmartSceneMutiSwPortVlan(groupId, switchPorts));
};

/** Returns the changes that give the ports back the settings that they had before. */
const changesBack = (changes: SwitchChange[]): SwitchChange[] =>
  changes.map(({ device, ports }) => {
    const isChanged = ({ port }: ScenePort) => ports.some((settings) => settings.port === port);
    const oldPorts = portsOf(device).filter(isChanged);
    return { device, ports: oldPorts.map((port) => settingsOf(device, port)) };
  });

/**
 * Returns the step that moves the new ports of a business into its VLAN and frees those that it gave up. Ports to other
 * devices then carry the VLAN, too. All others stay as they are. The list is empty if nothing changes. `switches`: as
 * `readCollected` returns them.
 */
export const moveSwitchPortsSteps = (
  network: NetworkRecord,
  switches: SceneSwitch[],
  member: Member | PassedVlan,
): Step[] => {
  const changes = changesFor(switches, member);
  if (!changes.length) return [];
  const isDone = async () => {
    const currentSwitches = await readLinkedSwitches(network);
    return changes.every(({ device, ports }) => {
      const currentDevice = currentSwitches.find(({ serialNumber }) => serialNumber === device.serialNumber);
      return ports.every((settings) => {
        const port = currentDevice && portsOf(currentDevice).find((currentPort) => currentPort.port === settings.port);
        // "ALL" is read back as a list of VLANs. It is enough that this one is in it.
        const mustCarryVlan = settings.vlanList === 'ALL';
        const carriesVlan = vlansIn(port?.vlanList).includes(member.vlan);
        return Number(port?.vlan) === settings.vlan && (carriesVlan || !mustCarryVlan);
      });
    });
  };
  return [
    { run: () => writePorts(network, changes), isDone, undo: { run: () => writePorts(network, changesBack(changes)) } },
  ];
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
 * carry it yet.
 */
export const carryVlanSteps = async (network: NetworkRecord, { vlan, vlanBefore }: PassedVlan): Promise<Step[]> => {
  const passedVlan = { vlan, vlanBefore };
  const switches = await readCollected(network, passedVlan, () => readLinkedSwitches(network, true));
  const lacksVlan = ({ loqVlanList = [] }: SceneSwitch) => loqVlanList.every(({ vlanId }) => Number(vlanId) !== vlan);
  const switchesWithoutVlan = gatewaySnOf(network) ? [] : switches.filter(lacksVlan);
  return [
    ...switchesWithoutVlan.map(({ serialNumber }) => addVlanStep(network, serialNumber, vlan)),
    ...moveSwitchPortsSteps(network, switches, passedVlan),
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

  const withPortsBack = (current: PortVlans) => {
    let table = current;
    for (const position of changedPositions) {
      const oldVlan = vlanAt(before, position) ?? freePortVlan(table);
      table = withPortIn(withVlan(table, oldVlan), position, oldVlan);
    }
    return table;
  };
  return [editStep(ports, (current) => withMemberPorts(current, marks, member), withPortsBack)];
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
