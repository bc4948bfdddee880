import { isClosed } from '../../../simulator/tunnels';
import type { World } from '../../../simulator/world';

/** Every world starts at the same time and with the same number, so that worlds can be compared. */
export const WORLD_START_MS = Date.parse('2031-03-05T10:00:00Z');
export const FIRST_NEW_ID = 770000000;

/** Logs, the cloud's last orders, and what lasts only a moment. */
const PASSING_FIELDS = /log$|^cloudPorts$|^(ports|power)Asked$|^airBefore$/i;

/** Returns everything that a change may leave in the world, as JSON. `orders`: writes that leave no trace there. */
export const textOf = (world: World, orders: string[] = []): string => {
  const { accounts, tenants, networks, lans, devices, clients, documents } = world;
  // Tunnels to devices' own pages belong to the phone, and close by themselves.
  const open = world.tunnels.filter((tunnel) => tunnel.remoteHost && !isClosed(world, tunnel));
  const tunnels = open.map(({ remoteHost, remotePort }) => ({ remoteHost, remotePort }));
  const all = { accounts, tenants, networks, lans, devices, clients, documents, tunnels, orders };
  return JSON.stringify(all, (key, value) => (PASSING_FIELDS.test(key) ? undefined : value));
};

const TIMES = /\b(?:19\d{8}(?:\d{3})?|20\d\d-\d\d-\d\d[ T][\d:.]+Z?)\b/g;
const NEW_IDS = /(?<!\d)77000\d{4}(?!\d)/g;
const SIMULATOR_ADDRESS = /localhost:\d+/g;
/** MACs, and random names, keys and codes of letters and digits. */
const RANDOM_TEXTS =
  /(?<![a-zA-Z\d])(?:(?:[\da-fA-F]{2}:){5}[\da-fA-F]{2}|(?=[a-zA-Z]*\d)(?=\d*[a-zA-Z])(?:[\da-z]{10,}|[\dA-Z]{8,}))(?![a-zA-Z\d])/g;

/**
 * Returns a function that replaces new times, ids and random names in a world's state, so that equal changes give equal
 * texts. Those that `original` has stay, so that a restart shows.
 */
export const comparedWith = (original: string) => {
  const known = new Set([...(original.match(TIMES) ?? []), ...(original.match(RANDOM_TEXTS) ?? [])]);
  const unlessKnown = (otherwise: string) => (found: string) => (known.has(found) ? found : otherwise);
  return (text: string): string =>
    text
      .replace(SIMULATOR_ADDRESS, 'localhost')
      .replace(NEW_IDS, '0')
      .replace(TIMES, unlessKnown('0'))
      .replace(RANDOM_TEXTS, unlessKnown('(drawn)'));
};
