import { isPrivateAddress } from '#/core/privateAddress';
import { settings } from '#/core/settings';
import { client } from './http/client';
import type { Subscription } from './subscription';

const PHONE_ID_KEY = 'phone.id';
const browserStorage = typeof localStorage === 'undefined' ? undefined : localStorage;
let id = '';

/**
 * Returns the id by which the simulator distinguishes simulated phones: one for each browser, in tests one for each
 * process.
 */
export const phoneId = (): string => {
  id ||= browserStorage?.getItem(PHONE_ID_KEY) ?? Math.random().toString(16).slice(2, 14).padEnd(12, '0');
  browserStorage?.setItem(PHONE_ID_KEY, id);
  return id;
};

/** Returns the address at which the simulator answers for a device. A browser can't reach the device's own address. */
export const roomAddress = ({ hostname, port, pathname, search }: URL) =>
  `${settings.endpoints.room}/lan/${hostname}/${port || 80}${pathname}${search}`;

/**
 * Returns the address at which a browser finds a page. The simulator shows the pages of devices, also through a tunnel.
 */
export const reachable = (address: string): string => {
  const url = new URL(address, location.href);
  if (!isPrivateAddress(url.hostname) || url.origin === settings.endpoints.room) return address;
  url.searchParams.set('phone', phoneId());
  return roomAddress(url);
};

/** Asks the simulator about the phone and its surroundings, called the room. */
export const room = async <T>(path: string, body: object = {}): Promise<T> => {
  const headers = { 'x-phone': phoneId() };
  const reply = await client.post<T>(`${settings.endpoints.room}/phone/${path}`, body, { headers });
  return reply.data;
};

type PhoneEvent = { number: number; name: string; data: unknown };

const listeners = new Map<string, Set<(data: never) => void>>();
let timer: ReturnType<typeof setInterval> | undefined;
let isAsking = false;
let lastNumber = -1;

/** Asks the simulator what has happened since the last time, and tells the listeners. */
const askForNews = async () => {
  if (isAsking) return;
  isAsking = true;
  const news = await room<{ last: number; happenings: PhoneEvent[] }>('happenings', { after: lastNumber }).catch(
    () => null,
  );
  isAsking = false;
  if (!news) return;
  // A simulator that has restarted counts from the beginning.
  lastNumber = news.last < lastNumber ? 0 : news.last;
  for (const { name, data } of news.happenings) {
    for (const listener of [...(listeners.get(name) ?? [])]) listener(data as never);
  }
};

/** Listens to what happens to the simulated phone: a push message arrives, it is shaken, the Wi-Fi goes away. */
export const onHappening = <T>(name: string, listener: (data: T) => void): Subscription => {
  const set = listeners.get(name) ?? new Set();
  listeners.set(name, set.add(listener));
  if (typeof document !== 'undefined') timer ??= setInterval(askForNews, 1000);
  return {
    remove: () => {
      set.delete(listener);
      if ([...listeners.values()].some((others) => others.size)) return;
      clearInterval(timer);
      timer = undefined;
    },
  };
};
