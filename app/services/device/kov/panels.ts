/**
 * A port's place on a router's front panel, null for a gap. `port` counts from 0; fibre ports have an "F" before it.
 * `type` is the kind of interface, `desc` the label, with "/" between the two of a port that can be either.
 */
export type PanelPlace = { port: number | string; type: string; desc: string } | null;

const copper = (port: number, desc = `LAN${port}`): PanelPlace => ({ port, type: 'GigabitEthernet', desc });
const fibre = (port: number, desc: string): PanelPlace => ({ port: `F${port}`, type: 'TenGigabitEthernet', desc });
const GAP = null;

const oneRow = [[copper(0), copper(1), copper(2), copper(3, 'LAN3/WAN1'), GAP, copper(4, 'WAN0')]];

/** The front panels of the command-line routers, first row on top. */
export const routerPanels: Record<string, PanelPlace[][] | undefined> = {
  KOV100: oneRow,
  KOV200: oneRow,
  'KOV200-P': oneRow,
  'KOV400-P': [
    [copper(0), copper(2), GAP, copper(4, 'WAN0')],
    [copper(1), copper(3, 'LAN3/WAN1'), GAP, fibre(5, 'LAN5F/WAN2F')],
  ],
  GOX40: oneRow,
};
