import { isPrivateAddress } from '#/core/privateAddress';
import { settings } from '#/core/settings';
import { client } from './http/client';
import type { Subscription } from './subscription';

const PHONE_ID_KEY = 'phone.id';
const kept = typeof localStorage === 'undefined' ? undefined : localStorage;
let id = '';

/** By this the simulator tells the simulated phones apart: one for each browser, in tests one for each process. */
export const phoneId = (): string => {
  id ||= kept?.getItem(PHONE_ID_KEY) ?? Math.random().toString(16).slice(2, 14).padEnd(12, '0');
  kept?.setItem(PHONE_ID_KEY, id);
  return id;
};

/** Where the simulator answers for a device in the room: a browser cannot reach the device's own address. */
export const roomAddress = ({ hostname, port, pathname, search }: URL) =>
  `${settings.endpoints.room}/lan/${hostname}/${port || 80}${pathname}${search}`;

/** Where a browser finds a page: what lies in the room, or behind a tunnel, the simulator shows. */
export const reachable = (address: string): string => {
  const url = new URL(address, location.href);
  if (!isPrivateAddress(url.hostname) || url.origin === settings.endpoints.room) return address;
  url.searchParams.set('phone', phoneId());
  return roomAddress(url);
};

/** Asks the simulated room, in which the phone stands, about something. */
export const room = async <T>(path: string, body: object = {}): Promise<T> => {
  const headers = { 'x-phone': phoneId() };
  const reply = await client.post<T>(`${settings.endpoints.room}/phone/${path}`, body, { headers });
  return reply.data;
};

type Happening = { number: number; name: string; data: unknown };

const listeners = new Map<string, Set<(data: never) => void>>();
let watching: ReturnType<typeof setInterval> | undefined;
let asking = false;
let after = -1;

const ask = async () => {
  if (asking) return;
  asking = true;
  // A simulator that does not answer is being restarted; it counts anew.
  const news = await room<{ last: number; happenings: Happening[] }>('happenings', { after }).catch(() => null);
  asking = false;
  after = news?.last ?? -1;
  for (const { name, data } of news?.happenings ?? []) {
    for (const listener of [...(listeners.get(name) ?? [])]) listener(data as never);
  }
};

/** What happens to the phone from outside: a push message arrives, somebody shakes it, the Wi-Fi goes away. */
export const onHappening = <T>(name: string, listener: (data: T) => void): Subscription => {
  const set = listeners.get(name) ?? new Set();
  listeners.set(name, set.add(listener));
  if (typeof document !== 'undefined') watching ??= setInterval(ask, 1000);
  return {
    remove: () => {
      set.delete(listener);
      if ([...listeners.values()].some((some) => some.size)) return;
      clearInterval(watching);
      watching = undefined;
    },
  };
};
