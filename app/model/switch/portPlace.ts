import { I18n } from '#/core/text/I18n';
import type { SwitchPort } from '#/services/switch/SwitchPort';

type Port = Pick<SwitchPort, 'order' | 'portName'>;

/** The number that people read on a port: "5", or "2/5" on a chassis, where every board counts from 1. */
export const placeOf = ({ order, portName = '' }: Port): string => /\d+\/\d+/.exec(portName)?.[0] ?? `${order}`;

/** "Port 5", or "Port 2/5" on a chassis. */
export const portTitle = (port: Port): string => I18n.t('switch.portIs4', { orderEn: placeOf(port) });

/** Returns the same for a port of which only the name is known, such as "Gi5". A gateway's "LAN1" stays as it is. */
export const placeOfName = (portName: string): string => /^[A-Z][a-z](\d[\d/]*)/.exec(portName)?.[1] ?? portName;
