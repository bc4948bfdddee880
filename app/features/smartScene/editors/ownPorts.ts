import { I18n } from '#/core/text/I18n';
import type { PortMarks } from '#/features/sceneConfig';
import {
  FREE_PORT,
  portMarkOf,
  portsOf,
  type ScenePort,
  type SceneSwitch,
  withPorts,
} from '#/model/scene/config/SceneSwitch';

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

/**
 * Returns the switches whose ports are written: those with ports that the business gets or gives up. If it gets another
 * VLAN (`isMoved`), all have to carry that. `switches`: as the form shows them.
 */
export const changedSwitches = <S extends SceneSwitch>(
  switches: S[],
  { before, after }: PortEdits,
  isMoved: boolean,
): S[] => {
  const hasPort = (device: S, isWanted: (id: string) => boolean) =>
    portsOf(device).some(({ port }) => isWanted(switchPortId(device.serialNumber, port)));
  const isOnSwitches = switches.some((device) => hasPort(device, (id) => after.has(id)));
  if (isMoved && isOnSwitches) return switches;
  return switches.filter((device) => hasPort(device, (id) => after.has(id) !== !!before?.has(id)));
};

/** Throws if a colleague has taken the port since the form opened. */
const demandUntaken = ({ vlans }: PortEdits, id: string, { order, vlan }: ScenePort) => {
  const isTaken = Number(vlan) !== 1 && Number(vlan) !== vlans.get(id);
  if (isTaken) throw new Error(I18n.t('NetSceneSmart.portTaken', { port: order, vlan }));
};

/** Tells whether the business has a port after the change. Ports that the user hasn't changed stay as they are now. */
const hasPortAfter = ({ before, after }: PortEdits, id: string, hasPortNow: boolean) =>
  before?.has(id) === after.has(id) ? hasPortNow : after.has(id);

/**
 * Marks the ports of the switches that a business gets or keeps. `vlan`: its current VLAN, which tells the ports that
 * it has now.
 */
export const markSwitchPorts = <S extends SceneSwitch>(
  switches: S[],
  portEdits: PortEdits,
  keyId: number,
  vlan?: string,
): S[] =>
  switches.map((device) =>
    withPorts(device, (port) => {
      const id = switchPortId(device.serialNumber, port.port);
      const hasPortNow = `${port.vlan}` === vlan;
      if (!hasPortAfter(portEdits, id, hasPortNow)) return { ...port, portSelectStatus: FREE_PORT };
      if (!hasPortNow) demandUntaken(portEdits, id, port);
      const isChosen = portEdits.after.has(id) && !portEdits.before?.has(id);
      return { ...port, portSelectStatus: portMarkOf({ keyId }), isChosen };
    }),
  );

/**
 * Marks the gateway's LAN ports that a business gets or keeps. `hasPorts`: for each port, whether the business has it
 * now.
 */
export const markLanPorts = (hasPorts: boolean[], portEdits: PortEdits, mark: number): number[] =>
  hasPorts.map((hasPortNow, position) => (hasPortAfter(portEdits, lanPortId(position), hasPortNow) ? mark : FREE_PORT));
