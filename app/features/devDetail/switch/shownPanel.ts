import { flatten, formateSwitchPortInfo, type ShownPort } from '#/model/switch/panelRows';
import { isMediumInUse } from '#/model/switch/portState';
import { type AggregateGroup, isPort, type PanelSocket, type SwitchPort } from '#/services/switch/SwitchPort';
import type { ShownSlot } from '../blocks';
import type { Panel } from './readPanel';
import type { Details } from './step';
import type { SwitchInUse } from './switchInUse';

export type ShownPanel = {
  slots: ShownSlot[];
  /** All ports by number. A port with two media is there once. */
  list: ShownPort[];
  /** Some ports can supply power. */
  isSupportPoe: boolean;
  /** Some ports can be switched between copper and fibre. */
  isSupportMediaFlag: boolean;
};

/** Returns the number of a port's group, or -1. The cloud returns the groups apart from the ports. */
export const groupNumberOf = (groups: AggregateGroup[], { port, aggregate_port }: SwitchPort) =>
  groups.find(({ lpid }) => lpid.map(Number).includes(port))?.aggregateport ?? (aggregate_port || -1);

/**
 * Returns the ports of a switch as its page shows them: with their traffic, settings, groups and connected devices, as
 * far as these are read.
 */
export const shownPanel = (
  { item: device, fromNimbo, isLoq }: SwitchInUse,
  { slots: readSlots, groups }: Panel,
  { links, traffic, settings, marks }: Details,
): ShownPanel => {
  const withDetails = (socket: PanelSocket): PanelSocket => {
    if (!isPort(socket)) return socket;
    const { port, portName = '' } = socket;
    // On a chassis, each board numbers its own ports.
    const showName = socket.showName ?? /\/(\d+)/.exec(portName)?.[1];
    const aggregate_port = groupNumberOf(groups, socket);
    return { ...socket, showName, ...traffic[port], ...settings[port], ...marks[port], ...links[port], aggregate_port };
  };
  const boards = readSlots.map(({ data, ...slot }) => {
    const rows = data.map((row) => row.map(withDetails));
    const { portArr, ...abilities } = formateSwitchPortInfo(rows, {
      device,
      fromNimbo,
      isLoq,
      slotStatus: slot.status,
    });
    return { slot: { ...slot, data: portArr }, isOn: slot.status === 'ON', ...abilities };
  });
  const slots = boards.map(({ slot }) => slot);
  return {
    slots,
    list: slots
      .flatMap(({ data }) => flatten<ShownPort>(data))
      .filter(isMediumInUse)
      .sort((a, b) => a.port - b.port),
    // Boards that are off don't count.
    isSupportPoe: boards.some(({ isOn, isSupportPoe }) => isOn && isSupportPoe),
    isSupportMediaFlag: boards.some(({ isOn, isSupportMediaFlag }) => isOn && isSupportMediaFlag),
  };
};
