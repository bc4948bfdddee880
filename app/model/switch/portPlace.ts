import type { SwitchPort } from '#/services/switch/SwitchPort';

/** The number that people read on a port: "5", or "2/5" on a chassis, where every board counts from 1. */
export const placeOf = ({ order, portName = '' }: Pick<SwitchPort, 'order' | 'portName'>): string =>
  /\d+\/\d+/.exec(portName)?.[0] ?? `${order}`;

/** What a port is called after the word for it: on a chassis with its slot, "Gi2/5". */
export const portLabel = ({ portName = '', order }: Pick<SwitchPort, 'order' | 'portName'>): string =>
  portName.includes('/') ? portName : `${order}`;
