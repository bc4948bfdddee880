import type { SwitchPort } from '#/services/switch/SwitchPort';

/** The number that people read on a port: "5", or "2/5" on a chassis, where every board counts from 1. */
export const placeOf = ({ order, portName = '' }: Pick<SwitchPort, 'order' | 'portName'>): string =>
  /\d+\/\d+/.exec(portName)?.[0] ?? `${order}`;
