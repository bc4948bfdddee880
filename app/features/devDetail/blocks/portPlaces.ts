import type { Layout, MapPort } from './portMapApi';

/** A place on a front panel with the port that stands there, or null for a gap. */
export type MapPlace = { label: string; port: MapPort } | null;

const shortName = (name = '') =>
  name
    .replace('TenGigabitEthernet ', 'Te')
    .replace('GigabitEthernet ', 'Gi')
    .replace('FastEthernet ', 'Fa')
    .replace('1/0/', '')
    .replace('0/', '');

const isFibre = ({ mediumType }: MapPort) => mediumType === 'Fiber';

/**
 * Puts the ports of an access controller into their places on the panel, by their names. A place whose port the cloud
 * doesn't list gets a port without a link.
 */
export const placeAcPorts = (
  { ports: rows = [] }: Layout<{ type: string; port: string | number }>,
  ports: MapPort[],
): MapPlace[][] => {
  const byName = new Map(ports.map((port) => [shortName(port.name) + (isFibre(port) ? 'F' : ''), port]));
  return rows.map((row) =>
    row.map((place) => {
      if (!place) return null;
      const label = `${place.port}`;
      const mediumType = label.includes('F') ? 'Fiber' : 'Copper';
      const unlistedPort = { enable: 'true', status: 'Down', isBlock: 'FALSE', mediumType };
      return { label, port: byName.get(place.type + label) ?? unlistedPort };
    }),
  );
};

const numberOf = (place: string) => Number(place.replace(/\D/g, ''));

/**
 * Puts the ports of a switch into their places on the panel, by their numbers. A place whose port the cloud doesn't
 * list gets one that is off. If two sockets, copper and fibre, share a number, the one that isn't in use becomes a gap.
 */
export const placeSwitchPorts = ({ ports: rows = [] }: Layout<string>, ports: MapPort[]): MapPlace[][] => {
  const byNumber = new Map(ports.map((port) => [Number(port.order || port.port), port]));
  const allPlaces = rows.flat().filter((place) => !!place) as string[];
  return rows.map((row) =>
    row.map((place) => {
      if (!place) return null;
      const number = numberOf(place);
      const mediumType = place.endsWith('F') ? 'Fiber' : 'Copper';
      const port = byNumber.get(number);
      if (!port) return { label: `${number}`, port: { enable: 'false', mediumType } };
      const isShared = allPlaces.filter((otherPlace) => numberOf(otherPlace) === number).length > 1;
      if (isShared && port.mediumType && port.mediumType !== mediumType) return null;
      return { label: `${number}`, port: { mediumType, ...port } };
    }),
  );
};
