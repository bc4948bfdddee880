import { isClosed } from '../../../simulator/tunnels';
import type { World } from '../../../simulator/world';

/** Every world starts at the same time and with the same number, so that worlds can be compared. */
export const WORLD_START_MS = Date.parse('2031-03-05T10:00:00Z');
export const FIRST_NEW_ID = 770000000;

/** Logs, what the cloud was last told, and what is in the air for a moment. */
const PASSING_FIELDS = /log$|^cloudPorts$|^powerAsked$|^airBefore$/i;

/** Everything that a change may leave behind, as JSON. `orders`: what the world was told and doesn't show. */
export const textOf = (world: World, orders: string[] = []): string => {
  const { accounts, tenants, networks, lans, devices, clients, documents } = world;
  // Those to devices' own pages are the phone's, and close by themselves.
  const open = world.tunnels.filter((one) => one.remoteHost && !isClosed(world, one));
  const tunnels = open.map(({ remoteHost, remotePort }) => ({ remoteHost, remotePort }));
  const all = { accounts, tenants, networks, lans, devices, clients, documents, tunnels, orders };
  return JSON.stringify(all, (key, value) => (PASSING_FIELDS.test(key) ? undefined : value));
};

const TIMES = /\b(?:19\d{8}(?:\d{3})?|20\d\d-\d\d-\d\d[ T][\d:.]+Z?)\b/g;
const NEW_IDS = /(?<!\d)77000\d{4}(?!\d)/g;
const SIMULATOR_ADDRESS = /localhost:\d+/g;
/** MACs, and letters and digits without sense: names, keys and codes that were drawn. */
const RANDOM_TEXTS =
  /(?<![a-zA-Z\d])(?:(?:[\da-fA-F]{2}:){5}[\da-fA-F]{2}|(?=[a-zA-Z]*\d)(?=\d*[a-zA-Z])(?:[\da-z]{10,}|[\dA-Z]{8,}))(?![a-zA-Z\d])/g;

/**
 * Makes one text of all worlds that come from this one and are alike. What is new has other times, numbers and drawn names in
 * each of them. What was there before keeps its own: so a restart shows.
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
