import {
  FREE_PORT,
  portMarkOf,
  portsOf,
  type ScenePort,
  type SceneSwitch,
  withPorts,
} from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { VirtualDevice } from '#/services/cloud/topology';

// Chooses the ports of an item. It uses ports of switches, or the gateway's LAN ports if there are no switches.

/** A switch's record from the cloud, with its ports. */
export type SwitchRecord = SceneSwitch & { onlineStatus?: string; name?: string; aliasName?: string };

/** Which item of a scene has which port. */
export type PortMarks = {
  /** If empty, the gateway's LAN ports are chosen. */
  loqDevList: SwitchRecord[];
  /** One mark for each LAN port of the gateway. */
  vuPortSelected: number[];
  /** The numbers in the names of these ports. */
  lanPortIdList: number[];
};

export type PortChoice = PortMarks & {
  itemKeyId: number;
  hasSelectOnePort?: boolean;
  /** Unmanaged devices, which are chosen together with their ports. */
  virtualDevSelected?: VirtualDevice[];
};

export type NamedBusiness = Pick<SceneBusinessItem, 'keyId' | 'vlan' | 'workName'>;

/** The result of a press, and what the user should know about it. */
export type PressResult = {
  choice: PortChoice;
  /** Set if another item had the port. `item` says which one, if known. */
  takenFrom?: { item?: NamedBusiness };
  /** Unmanaged devices that are no longer chosen, because they have lost their port. */
  dropped: VirtualDevice[];
};

/** Returns the mark of the item whose ports are chosen. */
const ownMarkOf = ({ itemKeyId }: Pick<PortChoice, 'itemKeyId'>) => portMarkOf({ keyId: itemKeyId });

export const countPorts = (device: SceneSwitch, itemKeyId: number) =>
  new Set(
    portsOf(device)
      .filter(({ portSelectStatus }) => portSelectStatus === ownMarkOf({ itemKeyId }))
      .map(({ port }) => port),
  ).size;

export const countLanPorts = ({ vuPortSelected, itemKeyId }: PortChoice) =>
  vuPortSelected.filter((mark) => mark === ownMarkOf({ itemKeyId })).length;

/** Also looks at the gateway's ports if there are switches: an unmanaged device may be connected there. */
const hasPort = (choice: PortChoice): boolean =>
  countLanPorts(choice) > 0 || choice.loqDevList.some((device) => countPorts(device, choice.itemKeyId) > 0);

const updateHasPort = (choice: PortChoice): PortChoice => ({ ...choice, hasSelectOnePort: hasPort(choice) });

/** Returns the choice without switches whose ports are unknown. */
export const choiceOf = (choice: PortChoice): PortChoice =>
  updateHasPort({ ...choice, loqDevList: choice.loqDevList.filter(({ loqPortsList }) => Array.isArray(loqPortsList)) });

/** Drops the unmanaged devices that are connected to a port. `portNumber`: as users see it, from 1. */
const dropDevicesAt = (choice: PortChoice, serialNumber: string, portNumber: number) => {
  const devices = choice.virtualDevSelected ?? [];
  const isAtPort = ({ parentSn, parentPortId }: VirtualDevice) =>
    parentSn === serialNumber && Number(parentPortId) === portNumber;
  return { dropped: devices.filter(isAtPort), virtualDevSelected: devices.filter((device) => !isAtPort(device)) };
};

/** Tells whether another item has the LAN port. */
export const isLanPortTaken = (mark: number, itemKeyId: number) => mark > 0 && mark !== ownMarkOf({ itemKeyId });

/** Takes or releases a LAN port of the gateway. Returns undefined for the last free port, which can't be taken. */
export const pressLanPort = (choice: PortChoice, position: number, gatewaySn = ''): PressResult | undefined => {
  const ownMark = ownMarkOf(choice);
  const isOwn = choice.vuPortSelected[position] === ownMark;
  const newMark = isOwn ? FREE_PORT : ownMark;
  const vuPortSelected = choice.vuPortSelected.map((mark, index) => (index === position ? newMark : mark));
  if (!vuPortSelected.includes(FREE_PORT)) return undefined;
  if (!isOwn) return { choice: updateHasPort({ ...choice, vuPortSelected }), dropped: [] };
  const { dropped, virtualDevSelected } = dropDevicesAt(choice, gatewaySn, position + 1);
  return { choice: updateHasPort({ ...choice, vuPortSelected, virtualDevSelected }), dropped };
};

/** Returns the switches with another mark on one port. */
const markPort = (switches: SwitchRecord[], serialNumber: string, { port }: ScenePort, mark: number) =>
  switches.map((device) =>
    device.serialNumber === serialNumber
      ? withPorts(device, (row): ScenePort => (row.port === port ? { ...row, portSelectStatus: mark } : row))
      : device,
  );

/**
 * Gives a port of a switch to the item that the user edits (a wired network, or television), even if another item has
 * it. If his item has it already, releases the port: it goes back to the item whose VLAN it still has, and unmanaged
 * devices at the port are no longer chosen. A port's mark tells which item has the port.
 */
export const pressSwitchPort = (
  choice: PortChoice,
  serialNumber: string,
  port: ScenePort,
  allItems: NamedBusiness[],
): PressResult => {
  const { portSelectStatus: mark = FREE_PORT, vlan } = port;
  const ownMark = ownMarkOf(choice);
  const itemsInVlan = allItems.filter((item) => `${item.vlan}` === `${vlan}`);
  if (mark !== ownMark) {
    const loqDevList = markPort(choice.loqDevList, serialNumber, port, ownMark);
    const oldItem = itemsInVlan.find((item) => portMarkOf(item) === mark);
    const takenFrom = mark > 0 ? { takenFrom: { item: oldItem } } : {};
    return { choice: updateHasPort({ ...choice, loqDevList }), ...takenFrom, dropped: [] };
  }
  const nextItem = Number(vlan) > 1 ? itemsInVlan.find(({ keyId }) => keyId !== choice.itemKeyId) : undefined;
  const loqDevList = markPort(choice.loqDevList, serialNumber, port, nextItem ? portMarkOf(nextItem) : FREE_PORT);
  const { dropped, virtualDevSelected } = dropDevicesAt(choice, serialNumber, port.order);
  return { choice: updateHasPort({ ...choice, loqDevList, virtualDevSelected }), dropped };
};
