import type { PortMarks } from '#/features/sceneConfig';
import { getDevicesList } from '#/model/devices/getDevicesList';
import { FREE_PORT, portsOf, type ScenePort, type SceneSwitch, withPorts } from '#/model/scene/config/SceneSwitch';
import { readVlanPools } from '#/model/scene/smart/asking';
import { demandOnline, demandUntaken, type Member, readCollected } from '#/model/scene/smart/memberPorts';
import { readLinkedSwitches } from '#/model/scene/smart/switchPanels';
import { recordOf } from '#/model/scene/smart/vlanRecords';
import type { NetworkRecord } from '#/model/store/NetworkRecord';

// Works out the ports of a business. Its form shows them as they were when it opened. A colleague may have changed
// others since.

const switchPortId = (sn: string, port: number) => `${sn} ${port}`;
const lanPortId = (position: number) => `LAN ${position}`;

/** Returns an id for each port of the switches and the gateway that has this mark. */
export const markedPortsOf = (
  { loqDevList, vuPortSelected }: Omit<PortMarks, 'lanPortIdList'>,
  mark: number,
): Set<string> =>
  new Set([
    ...loqDevList.flatMap((device) =>
      portsOf(device).flatMap(({ port, portSelectStatus }) =>
        portSelectStatus === mark ? [switchPortId(device.serialNumber, port)] : [],
      ),
    ),
    ...vuPortSelected.flatMap((portMark, position) => (portMark === mark ? [lanPortId(position)] : [])),
  ]);

/** How the user has changed the ports of one business: a Wi-Fi, a wired network or television. */
export type PortEdits = {
  /** The ports when the form opened. Without it, the business gets exactly those of `after`. */
  before?: Set<string>;
  after: Set<string>;
  /** The VLANs of the switches' ports when the form opened. */
  vlans: Map<string, number>;
};

/** Which business has which port. */
export type PortChange = {
  /** When the form opened. */
  before: PortMarks;
  /** As the user wants it. */
  after: PortMarks;
  /** The business may have lost its ports since, and gets them again. */
  mayLack?: boolean;
};

/** Returns what the user has changed about the ports with this mark. */
export const portEditsOf = ({ before, after, mayLack }: PortChange, mark: number): PortEdits => {
  const portsBefore = markedPortsOf(before, mark);
  const portsAfter = markedPortsOf(after, mark);
  const vlans = new Map<string, number>();
  for (const device of before.loqDevList) {
    for (const { port, vlan } of portsOf(device)) vlans.set(switchPortId(device.serialNumber, port), Number(vlan));
  }
  const removedPorts = new Set([...portsBefore].filter((port) => !portsAfter.has(port)));
  return { before: mayLack ? removedPorts : portsBefore, after: portsAfter, vlans };
};

/** Tells whether the business has a port after the change. Ports that the user hasn't changed stay as they are now. */
const hasPortAfter = ({ before, after }: PortEdits, id: string, hasPortNow: boolean) =>
  before?.has(id) === after.has(id) ? hasPortNow : after.has(id);

/**
 * Marks the ports of the switches that a business gets or keeps. `vlan`: its current VLAN, which tells the ports that
 * it has now.
 */
const markSwitchPorts = <S extends SceneSwitch>(
  switches: S[],
  portEdits: PortEdits,
  mark: number,
  vlan?: number,
): S[] =>
  switches.map((device) =>
    withPorts(device, (port) => {
      const id = switchPortId(device.serialNumber, port.port);
      if (!hasPortAfter(portEdits, id, Number(port.vlan) === vlan)) return { ...port, portSelectStatus: FREE_PORT };
      const isChosen = portEdits.after.has(id) && !portEdits.before?.has(id);
      return { ...port, portSelectStatus: mark, isChosen };
    }),
  );

/**
 * Throws if a colleague has taken a port that the user has chosen, or if a switch is offline whose ports the business
 * gets, gives up or takes along to another VLAN.
 */
const demandEditedPorts = (
  member: Member,
  shownSwitches: SceneSwitch[],
  switches: SceneSwitch[],
  { before, after, vlans }: PortEdits,
) => {
  const isMoved = member.vlan !== member.vlanBefore;
  for (const device of shownSwitches) {
    const isWritten = ({ port }: ScenePort) => {
      const id = switchPortId(device.serialNumber, port);
      return after.has(id) !== !!before?.has(id) || (isMoved && after.has(id));
    };
    if (portsOf(device).some(isWritten)) demandOnline(device, switches);
  }
  for (const device of switches) {
    for (const port of portsOf(device)) {
      const id = switchPortId(device.serialNumber, port.port);
      if (port.isChosen) demandUntaken(port, member, vlans.get(id));
    }
  }
};

const getsOtherVlan = ({ vlan, vlanBefore }: Member) => !!vlanBefore && vlan !== vlanBefore;

/**
 * Throws if a switch is offline that has ports in the VLAN which a business leaves: the business would lose them. Its
 * form doesn't show a switch that was offline when it opened, but the cloud knows the switch's ports.
 */
const demandAllOnline = async (network: NetworkRecord, { vlanBefore }: Member, switches: SceneSwitch[]) => {
  const { swPortVlanSns = [] } = recordOf(await readVlanPools(network, true), vlanBefore) ?? {};
  if (!swPortVlanSns.length) return;
  const { success, msg, deviceList } = await getDevicesList(network, true, { page: 1, perPage: 1000 });
  if (!success) throw new Error(msg);
  for (const device of deviceList) if (swPortVlanSns.includes(device.serialNumber)) demandOnline(device, switches);
};

/**
 * Reads the switches, and marks the ports that a business keeps or gets by the user's changes. `shownSwitches`: as its
 * form shows them. Throws if the changes can't be made.
 */
export const readOwnPorts = async (
  network: NetworkRecord,
  member: Member,
  shownSwitches: SceneSwitch[],
  portEdits: PortEdits,
): Promise<SceneSwitch[]> => {
  if (!shownSwitches.length && !getsOtherVlan(member)) return [];
  const { mark, vlanBefore } = member;
  const read = async () => markSwitchPorts(await readLinkedSwitches(network), portEdits, mark, vlanBefore);
  const switches = await readCollected(network, member, read);
  demandEditedPorts(member, shownSwitches, switches, portEdits);
  if (getsOtherVlan(member)) await demandAllOnline(network, member, switches);
  return switches;
};

/**
 * Marks the gateway's LAN ports that a business gets or keeps. `hasPorts`: for each port, whether the business has it
 * now.
 */
export const markLanPorts = (hasPorts: boolean[], portEdits: PortEdits, mark: number): number[] =>
  hasPorts.map((hasPortNow, position) => (hasPortAfter(portEdits, lanPortId(position), hasPortNow) ? mark : FREE_PORT));
