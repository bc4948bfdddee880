import {
  FREE_PORT,
  markOf,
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

export type Neighbour = Pick<SceneBusinessItem, 'keyId' | 'vlan' | 'workName'>;

/** The result of a press, and what the user should know about it. */
export type Pressed = {
  choice: PortChoice;
  /** Set if another item had the port. `item` says which one, if known. */
  takenFrom?: { item?: Neighbour };
  /** Unmanaged devices that are no longer chosen, because they have lost their port. */
  dropped: VirtualDevice[];
};

const ownMark = ({ itemKeyId }: Pick<PortChoice, 'itemKeyId'>) => markOf({ keyId: itemKeyId });

export const countPorts = (device: SceneSwitch, itemKeyId: number) =>
  new Set(
    portsOf(device)
      .filter(({ portSelectStatus }) => portSelectStatus === ownMark({ itemKeyId }))
      .map(({ port }) => port),
  ).size;

export const countLanPorts = ({ vuPortSelected, itemKeyId }: PortChoice) =>
  vuPortSelected.filter((mark) => mark === ownMark({ itemKeyId })).length;

/** Also looks at the gateway's ports if there are switches: an unmanaged device may be connected there. */
const hasPort = (choice: PortChoice): boolean =>
  countLanPorts(choice) > 0 || choice.loqDevList.some((device) => countPorts(device, choice.itemKeyId) > 0);

const settled = (choice: PortChoice): PortChoice => ({ ...choice, hasSelectOnePort: hasPort(choice) });

/** Returns the choice without switches whose ports are unknown. */
export const choiceOf = (given: PortChoice): PortChoice =>
  settled({ ...given, loqDevList: given.loqDevList.filter(({ loqPortsList }) => Array.isArray(loqPortsList)) });

const withoutDevicesAt = (choice: PortChoice, serialNumber: string, number: number) => {
  const allDevices = choice.virtualDevSelected ?? [];
  const isAtPort = (device: VirtualDevice) =>
    device.parentSn === serialNumber && Number(device.parentPortId) === number;
  return { dropped: allDevices.filter(isAtPort), virtualDevSelected: allDevices.filter((device) => !isAtPort(device)) };
};

/** Tells whether another item has the LAN port. */
export const isLanPortTaken = (mark: number, itemKeyId: number) => mark > 0 && mark !== ownMark({ itemKeyId });

/** Takes or releases a LAN port. Returns undefined for the last free port, which can't be taken. */
export const pressLanPort = (choice: PortChoice, position: number, gatewaySn = ''): Pressed | undefined => {
  const isOwn = choice.vuPortSelected[position] === ownMark(choice);
  const vuPortSelected = choice.vuPortSelected.map((mark, index) =>
    index !== position ? mark : isOwn ? FREE_PORT : ownMark(choice),
  );
  if (!vuPortSelected.includes(FREE_PORT)) return undefined;
  const { dropped, virtualDevSelected } = isOwn
    ? withoutDevicesAt(choice, gatewaySn, position + 1)
    : { dropped: [], virtualDevSelected: choice.virtualDevSelected ?? [] };
  return { choice: settled({ ...choice, vuPortSelected, virtualDevSelected }), dropped };
};

/** Takes a port, even from another item. Or releases it, and returns it to the item whose VLAN it still has. */
export const pressSwitchPort = (
  choice: PortChoice,
  serialNumber: string,
  port: ScenePort,
  neighbours: Neighbour[],
): Pressed => {
  const { portSelectStatus: mark = FREE_PORT, vlan } = port;
  const marked = (next: number) =>
    choice.loqDevList.map((device) =>
      device.serialNumber === serialNumber
        ? withPorts(device, (otherPort) =>
            otherPort.port === port.port ? { ...otherPort, portSelectStatus: next } : otherPort,
          )
        : device,
    );
  const inItsVlan = neighbours.filter((item) => `${item.vlan}` === `${vlan}`);
  if (mark !== ownMark(choice)) {
    const item = inItsVlan.find((device) => markOf(device) === mark);
    return {
      choice: settled({ ...choice, loqDevList: marked(ownMark(choice)) }),
      ...(mark > 0 && { takenFrom: { item } }),
      dropped: [],
    };
  }
  const formerItem = Number(vlan) > 1 ? inItsVlan.find(({ keyId }) => keyId !== choice.itemKeyId) : undefined;
  const { dropped, virtualDevSelected } = withoutDevicesAt(choice, serialNumber, port.order);
  return {
    choice: settled({ ...choice, loqDevList: marked(formerItem ? markOf(formerItem) : FREE_PORT), virtualDevSelected }),
    dropped,
  };
};
