/** A port's place on a router's front panel, or null for a gap. */
export type RouterSocket = {
  /** Counts from 0. Fibre ports have an "F" before the number. */
  port: number | string;
  /** The kind of interface. */
  type: string;
  /** The label. A port that can be LAN or WAN has both, as "LAN3/WAN1". */
  desc: string;
} | null;

const copper = (port: number, desc = `LAN${port}`): RouterSocket => ({ port, type: 'GigabitEthernet', desc });
const fibre = (port: number, desc: string): RouterSocket => ({ port: `F${port}`, type: 'TenGigabitEthernet', desc });
const GAP = null;

const oneRow = [[copper(0), copper(1), copper(2), copper(3, 'LAN3/WAN1'), GAP, copper(4, 'WAN0')]];

/** The front panels of the command-line routers, first row on top. */
export const routerPanels: Record<string, RouterSocket[][] | undefined> = {
  KOV100: oneRow,
  KOV200: oneRow,
  'KOV200-P': oneRow,
  'KOV400-P': [
    [copper(0), copper(2), GAP, copper(4, 'WAN0')],
    [copper(1), copper(3, 'LAN3/WAN1'), GAP, fibre(5, 'LAN5F/WAN2F')],
  ],
  GOX40: oneRow,
};
