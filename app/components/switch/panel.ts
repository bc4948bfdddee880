import { store } from '#/core/store/store';
import { listed } from '#/core/text/phrases';
import { flatten, type ShownPort, type ShownSocket } from '#/model/switch/panelRows';
import { placeOf } from '#/model/switch/portPlace';
import { isLinked, isMediumInUse } from '#/model/switch/portState';
import { isPort, type PanelSocket, type SwitchPort } from '#/services/switch/SwitchPort';
import type { ShownSlot } from './PortPickers';
import type { SwitchScreenParams } from './switchPage';

type PanelParams = Pick<SwitchScreenParams, 'portList'>;

/** Returns the switch's panel as its page has last read it. */
export const panelOf = ({ portList }: PanelParams): ShownSlot[] => {
  const storedPanel = store.getState().app.portData as ShownSlot[] | undefined;
  return storedPanel?.length ? storedPanel : ((portList ?? []) as ShownSlot[]);
};

export const portsOf = (slots: ShownSlot[]): ShownPort[] => slots.flatMap(({ data }) => flatten(data));

/** Returns the ports with what the switch's page has read since they were chosen, such as the connected devices. */
export const latestOf = (ports: ShownPort[], params: PanelParams): ShownPort[] => {
  const currentPorts = portsOf(panelOf(params)).filter(isMediumInUse);
  return ports.map((port) => currentPorts.find((otherPort) => otherPort.port === port.port) ?? port);
};

/** Returns the ports with connected devices. Until the page has read these, every port with a link counts. */
export const linkedOf = (ports: ShownPort[], params: PanelParams): ShownPort[] =>
  latestOf(ports, params).filter((port) => port.linkDevMacArray?.length ?? isLinked(port));

/** Returns the panel with the chosen ports marked. */
export const markChosen = (slots: ShownSlot[], chosenPorts: readonly ShownPort[]): ShownSlot[] => {
  const numbers = new Set(chosenPorts.map(({ port }) => port));
  const mark = (socket: ShownSocket): ShownSocket => {
    if (!isPort(socket as PanelSocket)) return socket;
    const port = socket as ShownPort;
    return { ...port, isCheck: numbers.has(port.port) && isMediumInUse(port) };
  };
  return slots.map((slot) => ({ ...slot, data: slot.data.map((row) => row.map(mark)) }));
};

/** Sorts ports such as "2/10" after "2/9". */
const rankOf = (portName: string) => portName.split('/').reduce((rank, number) => rank * 1000 + Number(number), 0);

/** "1, 5, 7": the ports as users count them. */
export const ordersOf = (ports: Pick<SwitchPort, 'order' | 'portName'>[]) =>
  listed(ports.map(placeOf).sort((a, b) => rankOf(a) - rankOf(b)));
