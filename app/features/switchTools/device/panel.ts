import type { ShownSlot } from '#/components/switch/PortPickers';
import type { SwitchScreenParams } from '#/components/switch/switchPage';
import { store } from '#/core/store/store';
import { flatten, type ShownPlace, type ShownPort } from '#/model/switch/panelRows';
import { isPort, type PanelPlace } from '#/services/switch/SwitchPort';

/** The switch's panel as its page has read it last. */
export const panelOf = ({ portList }: Pick<SwitchScreenParams, 'portList'>): ShownSlot[] => {
  const stored = store.getState().app.portData as ShownSlot[] | undefined;
  return stored?.length ? stored : (portList as ShownSlot[]);
};

export const portsOf = (slots: ShownSlot[]): ShownPort[] => slots.flatMap(({ data }) => flatten(data));

/** A port with two media stands there twice; only the one in use can be chosen. */
const isInUse = ({ media_flag, media_type, media_type_real }: ShownPort) =>
  media_flag !== 1 || media_type === media_type_real;

/** The panel with these ports marked, known by their numbers. */
export const withChosen = (slots: ShownSlot[], chosen: readonly ShownPort[]): ShownSlot[] => {
  const numbers = new Set(chosen.map(({ port }) => port));
  const mark = (place: ShownPlace): ShownPlace => {
    if (!isPort(place as PanelPlace)) return place;
    const port = place as ShownPort;
    return { ...port, isCheck: numbers.has(port.port) && isInUse(port) };
  };
  return slots.map((slot) => ({ ...slot, data: slot.data.map((row) => row.map(mark)) }));
};

/** "1, 5, 7" as people count ports. */
export const ordersOf = (ports: { order: number }[]) =>
  ports
    .map(({ order }) => order)
    .sort((a, b) => a - b)
    .join(', ');

const NO_GROUP = -1;
export const groupOf = ({ aggregate_port }: Pick<ShownPort, 'aggregate_port'>) => Number(aggregate_port || NO_GROUP);
