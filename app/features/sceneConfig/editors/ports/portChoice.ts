import { FREE, markOf, portsOf, type ScenePort, type SceneSwitch, withPorts } from '#/model/scene/config/SceneSwitch';
import type { SceneBusinessItem } from '#/model/scene/config/SceneWorkConfig';
import type { VirtualDevice } from '#/services/cloud/topology';

// Which ports carry an item of a scene. On a gateway without switches it takes LAN ports, else ports of the switches.

/** As the cloud tells of it, with its ports. */
export type SwitchRecord = SceneSwitch & { onlineStatus?: string; name?: unknown; aliasName?: string };

/** What the items of a scene share: who has taken which port. */
export type PortMarks = {
  /** Empty: the gateway's own ports are chosen. */
  loqDevList: SwitchRecord[];
  /** One mark for each LAN port of the gateway. */
  vuPortSelected: number[];
  /** The numbers by which people know these ports. */
  lanPortIdList: number[];
};

export type PortChoice = PortMarks & {
  itemKeyId: number;
  hasSelectOnePort?: boolean;
  /** Devices that the cloud doesn't manage, chosen together with the ports that they hang on. */
  virtualDevSelected?: VirtualDevice[];
};

export type Neighbour = Pick<SceneBusinessItem, 'keyId' | 'vlan' | 'workName'>;

/** What a press does, and what the user should know of it. */
export type Pressed = {
  choice: PortChoice;
  /** Another item had the port; which one, where that is known. */
  takenFrom?: { item?: Neighbour };
  /** These have lost their port, and are no longer chosen. */
  dropped: VirtualDevice[];
};

const ownMark = ({ itemKeyId }: Pick<PortChoice, 'itemKeyId'>) => markOf({ keyId: itemKeyId });

export const countPorts = (one: SceneSwitch, itemKeyId: number) =>
  new Set(
    portsOf(one)
      .filter(({ portSelectStatus }) => portSelectStatus === ownMark({ itemKeyId }))
      .map(({ port }) => port),
  ).size;

export const countLanPorts = ({ vuPortSelected, itemKeyId }: PortChoice) =>
  vuPortSelected.filter((mark) => mark === ownMark({ itemKeyId })).length;

/** It may have one of the gateway's also where there are switches: an unmanaged device hangs on it. */
const hasPort = (choice: PortChoice): boolean =>
  countLanPorts(choice) > 0 || choice.loqDevList.some((one) => countPorts(one, choice.itemKeyId) > 0);

const settled = (choice: PortChoice): PortChoice => ({ ...choice, hasSelectOnePort: hasPort(choice) });

/** Switches whose panel is unknown can't be chosen from. */
export const choiceOf = (given: PortChoice): PortChoice =>
  settled({ ...given, loqDevList: given.loqDevList.filter(({ loqPortsList }) => Array.isArray(loqPortsList)) });

const withoutDevicesAt = (choice: PortChoice, serialNumber: string, number: number) => {
  const all = choice.virtualDevSelected ?? [];
  const hangs = (one: VirtualDevice) => one.parentSn === serialNumber && Number(one.parentPortId) === number;
  return { dropped: all.filter(hangs), virtualDevSelected: all.filter((one) => !hangs(one)) };
};

/** Whether another item has the LAN port. */
export const isLanPortTaken = (mark: number, itemKeyId: number) => mark > 0 && mark !== ownMark({ itemKeyId });

/** Undefined: it is the last free one, which stays so. */
export const pressLanPort = (choice: PortChoice, place: number, gatewaySn = ''): Pressed | undefined => {
  const isOwn = choice.vuPortSelected[place] === ownMark(choice);
  const vuPortSelected = choice.vuPortSelected.map((mark, at) =>
    at !== place ? mark : isOwn ? FREE : ownMark(choice),
  );
  if (!vuPortSelected.includes(FREE)) return undefined;
  const { dropped, virtualDevSelected } = isOwn
    ? withoutDevicesAt(choice, gatewaySn, place + 1)
    : { dropped: [], virtualDevSelected: choice.virtualDevSelected ?? [] };
  return { choice: settled({ ...choice, vuPortSelected, virtualDevSelected }), dropped };
};

/** Takes the port, from another item too, or gives it back to the one whose VLAN it still has. */
export const pressSwitchPort = (
  choice: PortChoice,
  serialNumber: string,
  port: ScenePort,
  neighbours: Neighbour[],
): Pressed => {
  const { portSelectStatus: mark = FREE, vlan } = port;
  const marked = (next: number) =>
    choice.loqDevList.map((one) =>
      one.serialNumber === serialNumber
        ? withPorts(one, (each) => (each.port === port.port ? { ...each, portSelectStatus: next } : each))
        : one,
    );
  const inItsVlan = neighbours.filter((item) => `${item.vlan}` === `${vlan}`);
  if (mark !== ownMark(choice)) {
    const item = inItsVlan.find((one) => markOf(one) === mark);
    return {
      choice: settled({ ...choice, loqDevList: marked(ownMark(choice)) }),
      ...(mark > 0 && { takenFrom: { item } }),
      dropped: [],
    };
  }
  const heir = Number(vlan) > 1 ? inItsVlan.find(({ keyId }) => keyId !== choice.itemKeyId) : undefined;
  const { dropped, virtualDevSelected } = withoutDevicesAt(choice, serialNumber, port.order);
  return {
    choice: settled({ ...choice, loqDevList: marked(heir ? markOf(heir) : FREE), virtualDevSelected }),
    dropped,
  };
};
