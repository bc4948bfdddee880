import { INNER_VLAN } from '../config/sceneDefaults';

// A LAN port of the gateway is untagged in exactly one VLAN, by default in that of free ports. It carries the
// others tagged, except VLAN 1.

/** For each VLAN the marks of the LAN ports: -1 untagged, 1 tagged, 0 no member. */
export type PortVlans = { vlan: number; port: number[] }[];

const UNTAGGED = -1;

export const marksOf = (table: PortVlans, vlan: number) => table.find((row) => row.vlan === vlan)?.port;

export const isPortIn = (table: PortVlans, vlan: number, position: number): boolean =>
  marksOf(table, vlan)?.[position] === UNTAGGED;

/** Returns the VLAN in which a port is untagged. */
export const vlanAt = (table: PortVlans, position: number) =>
  table.find(({ vlan }) => isPortIn(table, vlan, position))?.vlan;

/** Returns the VLAN of free ports. Not every gateway has the inner VLAN. */
export const freePortVlan = (table: PortVlans): number => (marksOf(table, INNER_VLAN) ? INNER_VLAN : 1);

/** Returns the mark that a port has in `vlan` if it is untagged in `untaggedVlan`. */
const markIn = (vlan: number, untaggedVlan: number) => {
  if (vlan === untaggedVlan) return UNTAGGED;
  return vlan === 1 ? 0 : 1;
};

/** Moves one port to another VLAN, or frees it. Other ports stay as they are. */
export const withPortIn = (table: PortVlans, position: number, untaggedVlan: number = freePortVlan(table)): PortVlans =>
  table.map(({ vlan, port }) => ({
    vlan,
    port: port.map((mark, index) => (index === position ? markIn(vlan, untaggedVlan) : mark)),
  }));

/** Adds a VLAN, if it is missing. All ports carry it tagged. */
export const withVlan = (table: PortVlans, vlan: number): PortVlans => {
  if (marksOf(table, vlan)) return table;
  const [firstRow] = table;
  return [...table, { vlan, port: (firstRow?.port ?? []).map(() => markIn(vlan, 0)) }];
};

/** Removes VLANs. Their ports become free. */
export const withoutVlans = (table: PortVlans, isRemoved: (vlan: number) => boolean): PortVlans => {
  let remainingTable = table.filter(({ vlan }) => !isRemoved(vlan));
  const [firstRow] = remainingTable;
  for (const position of firstRow?.port.keys() ?? []) {
    if (!vlanAt(remainingTable, position)) remainingTable = withPortIn(remainingTable, position);
  }
  return remainingTable;
};
