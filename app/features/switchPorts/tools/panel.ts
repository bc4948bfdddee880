import type { ShownSlot } from '#/components/switch/PortPickers';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { store } from '#/core/store/store';
import { flatten, formateSwitchPortInfo, type ShownPlace, type ShownPort } from '#/model/switch/panelRows';
import { isPort, type PanelPlace, type SwitchPort, type SwitchSlot } from '#/services/switch/SwitchPort';

/** The switch that a tool works on. */
export type SwitchInUse = Pick<
  SwitchScreenParams,
  'network' | 'item' | 'fromNimbo' | 'isLoq' | 'isFep' | 'productType'
>;

/** What the analytics events of a tool name. */
export const contextOf = ({ network, item, fromNimbo, isLoq, isFep, productType }: SwitchInUse) => ({
  network,
  item,
  fromNimbo,
  isLoq,
  isFep,
  productType,
});

/** The panel as the switch's page last read it. */
export const panelOf = ({ portList, item, fromNimbo, isLoq }: SwitchScreenParams): ShownSlot[] => {
  const latest = (store.getState().app.portData ?? []) as SwitchSlot[];
  return (latest.length ? latest : (portList ?? [])).map(({ data, ...slot }) => ({
    ...slot,
    data: formateSwitchPortInfo(data, { device: item, fromNimbo, isLoq, slotStatus: slot.status }).portArr,
  }));
};

export const portsIn = (slots: ShownSlot[]): ShownPort[] => slots.flatMap(({ data }) => flatten<ShownPort>(data));

/** The panel with these ports chosen. */
export const withChosen = (slots: ShownSlot[], isChosen: (port: ShownPort) => boolean): ShownSlot[] =>
  slots.map((slot) => ({
    ...slot,
    data: slot.data.map((row) =>
      row.map(
        (place): ShownPlace =>
          isPort(place as PanelPlace) ? { ...(place as ShownPort), isCheck: isChosen(place as ShownPort) } : place,
      ),
    ),
  }));

/** The group of joined ports that it belongs to; nothing for a port on its own. */
export const groupOf = ({ aggregate_port: group }: Pick<SwitchPort, 'aggregate_port'>) =>
  Number(group) > 0 ? Number(group) : undefined;

/** "3, 5, 12": the numbers that people read. */
export const numbersOf = (ports: SwitchPort[]) =>
  ports
    .map(({ order }) => order)
    .sort((a, b) => a - b)
    .join(', ');
